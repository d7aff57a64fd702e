#pragma once

#include "engine/object/Event.h"
#include "services/statistics/StatEvent.h"

// The one way in for statistics events.
class Statistics {
public:
    // With the event's name, the player's level and the parameters. A failing listener doesn't reach the sender.
    static inline Event<std::string_view, int, std::span<const std::string>> OnEvent;

    // The name is a StatEvent, or any text.
    static void SetEvent(std::string_view eventName, std::span<const std::string> eventData = {});
    static void SetEvent(std::string_view eventName, const std::string& data) { SetEvent(eventName, {data}); }
    // Without it, two texts in braces would be taken for the two ends of one.
    static void SetEvent(std::string_view eventName, std::initializer_list<std::string> eventData) {
        SetEvent(eventName, std::span(eventData));
    }

    static int PlayerLevel() { return playerLevel; }
    static void SetPlayerLevel(int value) { playerLevel = value; }

    // Somebody wants this device's log: whoever has more to tell, tells it.
    static bool IsFirstWaveLog() { return firstWaveLog; }
    static void SetFirstWaveLog(bool value) { firstWaveLog = value; }

private:
    static inline bool firstWaveLog = false;
    static inline int playerLevel = 0;
};
