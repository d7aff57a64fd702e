/*
 * Leaves ordinary events and the flush without effect, so that the start of the service and the
 * payment call are all that this handle does.
 */
#pragma once

#include "services/statistics/StatisticsHandle.h"

// Tells the social network of payments, and of nothing else.
class StatisticsHandleFacebook : public StatisticsHandle {
    OBJECT(StatisticsHandleFacebook, StatisticsHandle)
public:
    std::string_view GetKey() const override { return "fbk"; }
    void SetEvent(std::string_view, int, std::span<const std::string>) override {}
    void SetEventPayment(std::string_view eventName, int level, std::string_view type, float price) override;
    void SendEvents() override {}

    void OnStart() override;
};
