#pragma once

#include "engine/scene/Component.h"
#include "engine/system/Json.h"

// Gives the hub's events the form that one service wants. It stands on the hub's object.
class StatisticsHandle : public Component {
    OBJECT(StatisticsHandle, Component)
public:
    // What its stored state is known by.
    virtual std::string_view GetKey() const = 0;
    virtual void SetEvent(std::string_view eventName, int level, std::span<const std::string> parameters) = 0;
    virtual void SetEventPayment(std::string_view eventName, int level, std::string_view type, float price) = 0;
    virtual void SendEvents() = 0;
    // What has to outlast a restart; none when there is nothing.
    virtual JsonObject Serialize() const { return nullptr; }
    virtual void Deserialize(const JsonObject& /*state*/) {}

    // A name that any handle declares goes to no handle that doesn't.
    std::vector<std::string> GetAllSupportedTags() const;
    bool IsTagSupported(std::string_view eventName) const;

private:
    std::vector<std::string> supportedTags, supportedPurchaseTags;
};
