#pragma once

#include "services/statistics/StatisticsHandle.h"

// Turns events into those of the analytics service, whose parameters have names.
class StatisticsHandleFirebase : public StatisticsHandle {
    OBJECT(StatisticsHandleFirebase, StatisticsHandle)
public:
    std::string_view GetKey() const override { return "fire"; }
    void SetEvent(std::string_view eventName, int level, std::span<const std::string> parameters) override;
    void SetEventPayment(std::string_view eventName, int level, std::string_view type, float price) override;
    void SendEvents() override {}

    void OnStart() override;

private:
    // Each of the first levels also gets an event of its own, as "level_got_5".
    bool separateLevelEvents = false;
    int logLevelsTill = 10;
    std::string levelSuffix = "level_got";
};
