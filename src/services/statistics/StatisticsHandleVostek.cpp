/*
 * Queues events as finished JSON texts and posts them in batches. SetEvent encodes and queues;
 * SendEvents starts a routine that moves events from the queue into the batch, posts it, and
 * empties it once the post succeeds. Batch and queue together are what is still unsent, so
 * Serialize writes both, and a routine that ends early returns its batch to the queue.
 */
#include "services/statistics/StatisticsHandleVostek.h"

#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"
#include "engine/system/Device.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/web/WebRequest.h"
#include "online/network/ServerAddresses.h"

FIELDS(StatisticsHandleVostek, serverURL)

namespace {

constexpr size_t eventsInBatch = 20, mostPending = 1000;
// The endpoint expects them.
constexpr size_t spacesAfterBatch = 99;

std::string QuotedValue(std::string_view value) {
    std::string quoted = "\"";
    for (char c : value) {
        // The cast matters where char is signed: bytes from 0x80 up would be negative there, and
        // would be escaped instead of copied.
        if (uint8_t(c) >= ' ' && c != '"' && c != '\\') {
            quoted += c;
        } else {
            // The writer returns the character as a quoted text, whose outer quotes are cut off: a
            // quote comes back as "\"", four characters, of which the middle two are kept.
            const std::string escaped = JsonValue(std::string(1, c)).ToJson();
            quoted.append(escaped, 1, escaped.size() - 2);
        }
    }
    return quoted + '"';
}

std::string Bracketed(std::span<const std::string> parts) {
    std::string list = "[";
    // Comparing addresses finds the first part, which gets no comma before it.
    for (const std::string& part : parts) list += (&part == parts.data() ? "" : ",") + part;
    return list + ']';
}

WebForm BatchForm(std::span<const std::string> events, int level) {
    WebForm form;
    form.AddField("udid", Device::Current().Id());
    form.AddField("events", Bracketed(events).append(spacesAfterBatch, ' '));
    form.AddField("ver", CurrentBundle::Version());
    form.AddField("ins", Device::Current().Facts().installer);
    form.AddField("rev", CurrentBundle::Revision());
    form.AddField("lev", level);
    return form;
}

}

std::string StatisticsHandleVostek::EncodeEvent(std::span<const std::string> values) {
    std::vector<std::string> quoted;
    for (const std::string& value : values) quoted.push_back(QuotedValue(value));
    return Bracketed(quoted);
}

std::string StatisticsHandleVostek::ContentAddress() const {
    return ServerAddresses::Resolve(WebService::Statistics, serverURL);
}

std::string StatisticsHandleVostek::ServerAddress() const {
    const std::string content = ContentAddress();
    if (content.empty()) return "";
    return Format("{0}{1}/{2}/stat.php?r={3}", content, CurrentBundle::Platform(), CurrentBundle::Identifier(),
                  Random::Value());
}

void StatisticsHandleVostek::SetEvent(std::string_view eventName, int level, std::span<const std::string> parameters) {
    // The level goes with a whole batch, not with each event, so the latest positive one is
    // remembered. Zero or less leaves it as it was.
    if (level > 0) playerLevel = level;
    if (eventName.empty()) return Log::Error("Empty event!", this);
    if (ContentAddress().empty()) return;
    std::vector<std::string> values{std::string(eventName)};
    values.insert(values.end(), parameters.begin(), parameters.end());
    Keep(EncodeEvent(values));
}

void StatisticsHandleVostek::Keep(std::string event) {
    if (pendingEvents.size() >= mostPending) pendingEvents.pop_front();
    pendingEvents.push_back(std::move(event));
}

void StatisticsHandleVostek::SetEventPayment(std::string_view eventName, int level, std::string_view type,
                                             float price) {
    // The price becomes text, and the payment is queued like any event, as name, type and price.
    SetEvent(eventName, level, std::array{std::string(type), ToText(price)});
}

void StatisticsHandleVostek::SendEvents() {
    // A routine that is already running needs no second one: it goes on until the queue is empty,
    // and so takes in what arrives meanwhile.
    if (sending || pendingEvents.empty() || ContentAddress().empty()) return;
    StartRoutine(sending, SendEventsRoutine());
}

Routine StatisticsHandleVostek::SendEventsRoutine() {
    co_await NextFrame();
    // Also when the routine is cut short.
    Finally keepUnsent([self = Ref(this)] {
        if (!self) return;
        // The batch is emptied before its events are queued again, so none is held in both places.
        for (std::string& event : std::exchange(self->batch, {})) self->Keep(std::move(event));
    });
    // With 45 events waiting, the posts carry 20, 20 and 5.
    while (!pendingEvents.empty()) {
        for (; batch.size() < eventsInBatch && !pendingEvents.empty(); pendingEvents.pop_front())
            batch.push_back(std::move(pendingEvents.front()));
        WebRequest answer = co_await WebRequest::Post(ServerAddress(), BatchForm(batch, playerLevel));
        // The batch is still filled here, so leaving lets keepUnsent queue it again for a later
        // flush.
        if (answer.Failed()) co_return;
        batch.clear();
    }
}

JsonObject StatisticsHandleVostek::Serialize() const {
    if (batch.empty() && pendingEvents.empty()) return nullptr;
    JsonArray events;
    for (const std::string& event : batch) events.Add(event);
    for (const std::string& event : pendingEvents) events.Add(event);
    return {{"p", events}};
}

void StatisticsHandleVostek::Deserialize(const JsonObject& state) {
    // The stored events replace the queued ones. Keep holds them to the usual limit: of 1020
    // stored, the first 20 go.
    pendingEvents.clear();
    for (const JsonValue& stored : state.GetArray("p")) {
        // A damaged one would spoil every batch that it came into.
        std::optional<JsonValue> event = JsonValue::FromJson(stored.AsText());
        if (event && event->IsArray()) Keep(std::string(stored.AsText()));
    }
}
