#pragma once

#include "services/statistics/StatisticsHandle.h"

// Forwards events to the attribution service, which sends them in its own time.
class StatisticsHandleAppsflyer : public StatisticsHandle {
    OBJECT(StatisticsHandleAppsflyer, StatisticsHandle)
public:
    std::string_view GetKey() const override { return "appsf"; }
    void SetEvent(std::string_view eventName, int level, std::span<const std::string> parameters) override;
    void SetEventPayment(std::string_view eventName, int level, std::string_view currencyCode, float price) override;
    void SendEvents() override {}
};
