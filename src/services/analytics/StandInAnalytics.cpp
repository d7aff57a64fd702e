/*
 * Stands in for three analytics services at once and writes their calls to one log instead of
 * sending anything. The prefix of each note tells which port was called. Apart from the log, the
 * calls change only the flag that Initialize sets.
 */
#include "services/analytics/StandInAnalytics.h"

#include "engine/object/Fields.h"

FIELDS(StandInAnalytics)

void StandInAnalytics::OnWake() {
    // Each port is taken separately and only while free, so an implementation that woke earlier
    // keeps its place.
    if (!AnalyticsPort::Current) AnalyticsPort::Current = this;
    if (!AppEventsPort::Current) AppEventsPort::Current = this;
    if (!AttributionPort::Current) AttributionPort::Current = this;
}

void StandInAnalytics::CheckAndFixDependencies(std::function<void(DependencyStatus)> answer) {
    log.Note("analytics.CheckAndFixDependencies");
    // The answer comes before this method returns, so the caller must have its state ready when it
    // asks.
    answer(DependencyStatus::Available);
}

void StandInAnalytics::SetCollectionEnabled(bool enabled) { log.Note("analytics.SetCollectionEnabled", {enabled}); }

void StandInAnalytics::SetUserProperty(std::string_view name, std::string_view value) {
    log.Note("analytics.SetUserProperty", {name, value});
}

void StandInAnalytics::LogEvent(std::string_view name, const JsonObject& parameters) {
    log.Note("analytics.LogEvent", {name, parameters});
}

void StandInAnalytics::Initialize() {
    log.Note("appEvents.Initialize");
    // Set at once; there is no wait between the request and the initialized state.
    appEventsInitialized = true;
}

void StandInAnalytics::LogPurchase(float amount, std::string_view currency) {
    log.Note("appEvents.LogPurchase", {amount, currency});
}

void StandInAnalytics::SetDebug(bool debug) { log.Note("attribution.SetDebug", {debug}); }

// The key is left out of the log. The receiver is only noted and not kept, so no conversion data
// reaches it from here.
void StandInAnalytics::InitializeWith(const std::string&, Ref<Receiver> receiver) {
    log.Note("attribution.Initialize", {receiver ? "with a receiver" : "without a receiver"});
}

void StandInAnalytics::Start() { log.Note("attribution.Start"); }
void StandInAnalytics::SetCurrencyCode(std::string_view code) { log.Note("attribution.SetCurrencyCode", {code}); }

void StandInAnalytics::SendEvent(std::string_view name, const Values& values) {
    JsonObject map;
    // Copied into a JSON object so that the values become one argument of the note, beside the
    // name.
    for (const auto& [key, value] : values) map.Set(key, value);
    log.Note("attribution.SendEvent", {name, map});
}

void StandInAnalytics::WriteLog(std::string_view name, std::string_view text) {
    log.Note("attribution.WriteLog", {name, text});
}
