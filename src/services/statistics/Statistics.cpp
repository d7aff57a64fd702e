#include "services/statistics/Statistics.h"

#include "engine/system/Log.h"

void Statistics::SetEvent(std::string_view eventName, std::span<const std::string> eventData) {
    if (eventName.empty()) return;
    if (std::string failures = OnEvent.CallSafe(eventName, playerLevel, eventData); !failures.empty())
        Log::Error(failures);
}
