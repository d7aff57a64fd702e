/*
 * Passes events to the StatisticsHandle components on its own object and has them send in batches.
 * SetEvent and SetEventPayment hand an event to the handles TargetsOf chooses, then queue a
 * delayed SendEvents; a few start events are sent at once. The handles' state goes to the
 * preferences when the application pauses, and OnWake restores it from there. The static methods
 * work through instance, which the first hub to wake sets.
 */
#include "services/statistics/Statistics.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Log.h"
#include "engine/system/Preferences.h"
#include "services/statistics/StatisticsHandle.h"

FIELDS(Statistics, SendTimeout)

namespace {

constexpr std::string_view statPreference = "stat", handlesKey = "h", handleNameKey = "__k";

void ServeEach(const Statistics::Handles& handles, const std::function<void(StatisticsHandle&)>& serve) {
    for (Ref<StatisticsHandle> handle : handles)
        if (handle) Guarded(handle, [&] { serve(*handle); });
}

void LogStatisticsEvent(std::string_view eventName, std::span<const std::string> eventData) {
    std::string line = Format("Statistics Event [{0}] {1}", eventName, eventData.empty() ? "" : "with params: ");
    for (const std::string& parameter : eventData) line += parameter + "; ";
    Log::Info(line);
}

}

void Statistics::OnWake() {
    // A second hub removes its own object and leaves the first in charge.
    if (instance) return DestroyNow(&GetObject());
    // Comes first, because CacheEvents and Deserialize both walk this list.
    for (StatisticsHandle* handle : GetObject().GetComponents<StatisticsHandle>()) handles.push_back(handle);
    // SendEvents below returns at once while this is null.
    instance = this;
    CacheEvents();
    Deserialize(JsonObject::FromJson(Preferences::GetText(statPreference)));
    Scenes::KeepAcrossScenes(GetObject());
    SendEvents();
}

void Statistics::CacheEvents() {
    // A tag that two handles declare lists both.
    for (Ref<StatisticsHandle> handle : handles)
        for (const std::string& tag : handle->GetAllSupportedTags()) eventHandleSupport[tag].push_back(handle);
}

const Statistics::Handles* Statistics::GetSupported(std::string_view eventName) {
    if (!instance) return nullptr;
    auto found = instance->eventHandleSupport.find(eventName);
    return found == instance->eventHandleSupport.end() ? nullptr : &found->second;
}

const Statistics::Handles& Statistics::TargetsOf(std::string_view eventName) const {
    const Handles* declared = GetSupported(eventName);
    // If A declares "LOGIN" and B declares nothing, "LOGIN" goes to A alone, while an event
    // without a declaration goes to both.
    return declared ? *declared : handles;
}

void Statistics::SetEvent(std::string_view eventName, std::span<const std::string> eventData) {
    if (eventName.empty()) return;
    // Comes before the check for a hub, so listeners hear of events even when there is none.
    if (std::string failures = OnEvent.CallSafe(eventName, playerLevel, eventData); !failures.empty())
        Log::Error(failures);
    if (!instance) return;

    if (IsFirstWaveLog()) LogStatisticsEvent(eventName, eventData);
    ServeEach(instance->TargetsOf(eventName),
              [&](StatisticsHandle& handle) { handle.SetEvent(eventName, playerLevel, eventData); });
    // Who leaves right after the start would otherwise never be counted.
    if (StatEvent::FIRST == eventName || StatEvent::LOGIN == eventName || StatEvent::PRELOAD == eventName) SendEvents();
    else StartTimer();
}

void Statistics::SetEventPayment(std::string_view eventName, std::string_view type, float price) {
    // Unlike SetEvent, this doesn't call OnEvent.
    if (!instance || eventName.empty()) return;
    ServeEach(instance->TargetsOf(eventName),
              [&](StatisticsHandle& handle) { handle.SetEventPayment(eventName, playerLevel, type, price); });
    StartTimer();
}

void Statistics::SendEvents() {
    if (!instance) return;
    // Everything goes out now, so the queued sending isn't needed any more.
    StopTimer();
    ServeEach(instance->handles, &StatisticsHandle::SendEvents);
}

void Statistics::StartTimer() {
    if (instance) StartTimer(instance->SendTimeout);
}

void Statistics::StartTimer(int seconds) {
    // The hub is also the key of the queue, by which StopTimer removes the call.
    if (Statistics* hub = instance) Delay::CallInQueueLate({hub, &SendEvents}, hub, seconds);
}

void Statistics::StopTimer() {
    if (Statistics* hub = instance) Delay::RemoveQueue(hub);
}

void Statistics::OnApplicationPause(bool) {
    // The flag is ignored, so this runs for both of its values. Sending comes first, so what is
    // stored is the state after it.
    SendEvents();
    Store();
}

JsonObject Statistics::Serialize() const {
    JsonArray states;
    ServeEach(handles, [&](StatisticsHandle& handle) {
        JsonObject state = handle.Serialize();
        if (!state) return;
        // Deserialize finds the owner by this key; a handle with an empty state gets no entry.
        state.Set(handleNameKey, handle.GetKey());
        states.Add(state);
    });
    return {{std::string(handlesKey), states}};
}

void Statistics::Deserialize(const JsonObject& state) {
    for (const JsonValue& entry : state.GetArray(handlesKey)) {
        auto owns = [&](Ref<StatisticsHandle> handle) { return handle->GetKey() == entry[handleNameKey].AsText(); };
        // An entry whose key no present handle has is skipped.
        if (auto owner = std::ranges::find_if(handles, owns); owner != handles.end())
            Guarded(*owner, [&] { (*owner)->Deserialize(entry.AsObject()); });
    }
}

void Statistics::Store() const {
    Preferences::SetText(statPreference, Serialize().ToJson());
    Preferences::Save();
}
