#include "services/analytics/StandInAnalytics.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"

#include <fstream>

FIELDS(StandInAnalytics)

void StandInAnalytics::OnWake() {
    if (!AnalyticsPort::Current) AnalyticsPort::Current = this;
    if (!AppEventsPort::Current) AppEventsPort::Current = this;
    if (!AttributionPort::Current) AttributionPort::Current = this;
}

// The arguments go as JSON, so that whatever they hold stays on its line.
void StandInAnalytics::Note(std::string_view call, std::initializer_list<JsonValue> arguments) {
    std::string line = Format("{0} {1}", int64_t(Clock::UnixNow()), call);
    for (const JsonValue& argument : arguments) line += ' ' + argument.ToJson();

    namespace fs = std::filesystem;
    const Disk::Path file = Disk::SaveFolder() / FileName;
    std::error_code failure;
    if (const auto size = fs::file_size(file, failure); failure) fs::create_directories(Disk::SaveFolder(), failure);
    else if (size >= FullBytes) fs::rename(file, Disk::Path(file) += ".old", failure);

    const bool written = !failure && std::ofstream(file, std::ios::app) << line << std::endl;
    if (!written && !std::exchange(toldOfFailure, true)) Log::Warning(Format("Can't write {0}", file.string()));
}

void StandInAnalytics::CheckAndFixDependencies(std::function<void(DependencyStatus)> answer) {
    Note("analytics.CheckAndFixDependencies");
    answer(DependencyStatus::Available);
}

void StandInAnalytics::SetCollectionEnabled(bool enabled) { Note("analytics.SetCollectionEnabled", {enabled}); }

void StandInAnalytics::SetUserProperty(std::string_view name, std::string_view value) {
    Note("analytics.SetUserProperty", {name, value});
}

void StandInAnalytics::LogEvent(std::string_view name, const JsonObject& parameters) {
    Note("analytics.LogEvent", {name, parameters});
}

void StandInAnalytics::Initialize() {
    Note("appEvents.Initialize");
    appEventsInitialized = true;
}

void StandInAnalytics::LogPurchase(float amount, std::string_view currency) {
    Note("appEvents.LogPurchase", {amount, currency});
}

void StandInAnalytics::SetDebug(bool debug) { Note("attribution.SetDebug", {debug}); }

void StandInAnalytics::InitializeWith(const std::string&, Ref<Receiver> receiver) {
    Note("attribution.Initialize", {receiver ? "with a receiver" : "without a receiver"});
}

void StandInAnalytics::Start() { Note("attribution.Start"); }
void StandInAnalytics::SetCurrencyCode(std::string_view code) { Note("attribution.SetCurrencyCode", {code}); }

void StandInAnalytics::SendEvent(std::string_view name, const Values& values) {
    JsonObject map;
    for (const auto& [key, value] : values) map.Set(key, value);
    Note("attribution.SendEvent", {name, map});
}

void StandInAnalytics::WriteLog(std::string_view name, std::string_view text) {
    Note("attribution.WriteLog", {name, text});
}
