#pragma once

#include "services/statistics/StatisticsHandle.h"

// Sends events to our own endpoint, batch after batch while they arrive. An event is forgotten only when the endpoint
// has taken it, or when too many wait: then the oldest go.
// Without an address nothing is queued, and what an earlier run has left is kept.
class StatisticsHandleVostek : public StatisticsHandle {
    OBJECT(StatisticsHandleVostek, StatisticsHandle)
public:
    std::string_view GetKey() const override { return "vsk"; }
    void SetEvent(std::string_view eventName, int level, std::span<const std::string> parameters) override;
    void SetEventPayment(std::string_view eventName, int level, std::string_view type, float price) override;
    void SendEvents() override;
    JsonObject Serialize() const override;
    void Deserialize(const JsonObject& state) override;

    // With a new query each time, which gets it past caches; empty when the service is off.
    std::string ServerAddress() const;
    // A JSON array of the texts. Unlike our JSON writer it leaves bytes alone that are no UTF-8.
    static std::string EncodeEvent(std::span<const std::string> values);

private:
    std::string ContentAddress() const;
    Routine SendEventsRoutine();
    void Keep(std::string event);

    // A path on the statistics' host, or a whole address.
    std::string serverURL = "/content/";

    int playerLevel = 0;
    std::deque<std::string> pendingEvents;
    std::vector<std::string> batch;  // on its way
    RoutineHandle sending;
};
