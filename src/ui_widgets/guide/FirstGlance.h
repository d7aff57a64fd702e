#pragma once

#include "engine/system/Clock.h"
#include "engine/system/Input.h"

// Words may come up under fingers that are busy with what was there before. Until those have rested for a moment, or
// the player has had the time to read, no tap is meant for the words: it neither reaches them nor sends them away.
struct FirstGlance {
    void Begin() { *this = {0, 0}; }
    void OnFrame() {
        if (IsOver()) return;
        shown += Clock::Delta();
        rested = Input::Touches().empty() ? rested + Clock::Delta() : 0;
    }
    bool IsOver() const {
        constexpr float rest = 0.4f, longest = 2;
        return rested >= rest || shown >= longest;
    }

    float shown = INFINITY, rested = 0;
};
