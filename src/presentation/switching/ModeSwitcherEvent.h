/*
 * Runs named calls with the switcher as their caller; only a soft entry repeats them when the same
 * mode is set again.
 */
#pragma once

#include "engine/ui/NamedCalls.h"
#include "presentation/switching/SwitchData.h"

// Calls functions by name.
class ModeSwitcherEvent : public SwitchData {
    OBJECT(ModeSwitcherEvent, SwitchData)
public:
    void Apply(const Component& switcher, bool) override { OnMode(switcher); }
    bool AlwaysUpdate() const override { return IsSoft; }

private:
    NamedCalls OnMode;
    bool IsSoft = false;
};
