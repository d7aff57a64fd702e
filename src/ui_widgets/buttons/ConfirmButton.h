#pragma once

#include "engine/ui/Button.h"

namespace Engine {
class Animator;
}
class ModeSwitcher;

// A button whose click clears the floating message.
class ConfirmButton : public Button {
    OBJECT(ConfirmButton, Button)
public:
    enum class Modes : uint8_t { Normal, Wait };
    // No button asks for a second tap.
    static constexpr bool NeedConfirmGlobal() { return false; }

    Modes Mode() const { return mode; }
    void SetMode(Modes value);
    void Reset();

    void OnPointerClick(PointerEvent& event) override;
    void OnEnable() override;

private:
    Ref<ModeSwitcher> modeSwitcher;  // these two are its own object's, unless others are named
    Ref<Animator> animator;
    bool lockMinTime = false;  // it takes no taps

    Modes mode = Modes::Normal;
};
ENUM(ConfirmButton::Modes, Normal, Wait)
