/*
 * A mode entry that drives an animator. As it asks to be updated always, setting the same mode
 * again writes the values and sets the triggers once more.
 */
#pragma once

#include "presentation/switching/SwitchData.h"

namespace Engine {
class Animator;
}

// Sets an animator's truth values, then its triggers.
class ModeSwitcherAnimator : public SwitchData {
    OBJECT(ModeSwitcherAnimator, SwitchData)
public:
    struct Controls {
        RECORD(Controls)
        std::string name;
        bool value = false;
    };

    void Apply(const Component& switcher, bool isDefault) override;
    bool AlwaysUpdate() const override { return true; }

private:
    Ref<Animator> _animator;
    std::vector<Controls> controls;
    std::vector<std::string> triggers;
};
