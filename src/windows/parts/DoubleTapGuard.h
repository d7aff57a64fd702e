#pragma once

#include "engine/system/Clock.h"

// A tap may bring up something else under the finger that costs as well. The second tap of two isn't meant for that.
class DoubleTapGuard {
public:
    // Something else has just come up.
    void Start() { end = Clock::Now() + doubleTapSeconds; }
    bool IsOn() const { return Clock::Now() < end; }

private:
    static constexpr double doubleTapSeconds = 0.4;

    double end = 0;
};
