#pragma once

#include "engine/object/Ref.h"

// The port to the social network's own analytics.
class AppEventsPort {
public:
    // Whoever implements the port puts itself here. Without one, nothing is reported.
    static inline Ref<AppEventsPort> Current;

    virtual bool IsInitialized() const = 0;
    // It may take a while.
    virtual void Initialize() = 0;
    virtual void LogPurchase(float amount, std::string_view currency) = 0;

protected:
    ~AppEventsPort() = default;
};
