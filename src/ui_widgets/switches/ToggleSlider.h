#pragma once

#include "presentation/switching/ModeSwitcher.h"

namespace Engine {
class Animator;
}

// A switch of two modes, whose animator's "isOn" is true in mode 1.
class ToggleSlider : public ModeSwitcher {
    OBJECT(ToggleSlider, ModeSwitcher)
public:
    void RefreshAnimator(int shownMode);

    void OnEnable() override;

private:
    Ref<Animator> animator;
};
