/*
 * Implements three service ports in a single component, so callers written against any of them can
 * be given the same object. The overrides work on one log, and the only other state is the flag
 * from which IsInitialized answers.
 */
#pragma once

#include "engine/scene/Component.h"
#include "services/StandInLog.h"
#include "services/analytics/AnalyticsPort.h"
#include "services/analytics/AppEventsPort.h"
#include "services/analytics/AttributionPort.h"

// On a desktop it stands behind each of the three ports that nobody has taken. It contacts nobody, and only notes the
// calls.
class StandInAnalytics : public Component, public AnalyticsPort, public AppEventsPort, public AttributionPort {
    OBJECT(StandInAnalytics, Component)
public:
    // The initializer of log below takes this name; being a static constant, it is there before
    // any instance is built.
    static constexpr std::string_view FileName = "analytics.log";

    void OnWake() override;

    void CheckAndFixDependencies(std::function<void(DependencyStatus)> answer) override;
    void SetCollectionEnabled(bool enabled) override;
    void SetUserProperty(std::string_view name, std::string_view value) override;
    void LogEvent(std::string_view name, const JsonObject& parameters) override;

    bool IsInitialized() const override { return appEventsInitialized; }
    void Initialize() override;
    void LogPurchase(float amount, std::string_view currency) override;

    // InitializeWith still has a devKey parameter because the port's signature demands it; a
    // caller that asks here first learns that it can go without.
    bool NeedsKey() const override { return false; }
    // A text without digits, so nothing may parse it as a number.
    std::string Version() const override { return "(stand-in)"; }
    void SetDebug(bool debug) override;
    void InitializeWith(const std::string& devKey, Ref<Receiver> receiver) override;
    void Start() override;
    void SetCurrencyCode(std::string_view code) override;
    void SendEvent(std::string_view name, const Values& values) override;
    void WriteLog(std::string_view name, std::string_view text) override;

private:
    StandInLog log{FileName};
    // Starts false, so IsInitialized denies until this is set. Each instance has its own.
    bool appEventsInitialized = false;
};
