/*
 * A mode entry that runs a tweener; it makes no defaults, so a generated default state leaves
 * tweeners alone.
 */
#pragma once

#include "presentation/switching/SwitchData.h"

class UITweener;

class SwitchTweener : public SwitchData {
    OBJECT(SwitchTweener, SwitchData)
public:
    Ref<UITweener> tweener;
    bool forward = true;
    bool hardSwitch = false;  // jumps, and calls nobody

    void Apply(const Component& switcher, bool isDefault) override;
};
