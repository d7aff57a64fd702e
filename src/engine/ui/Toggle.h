#pragma once

#include "engine/ui/Button.h"

namespace Engine {

// A button that is on or off, and shows one of two objects for that.
class Toggle : public Button {
    OBJECT(Toggle, Button)
public:
    bool IsOn() const { return on; }
    void SetOn(bool value);
    void SetOnSilently(bool value);
    // Also when code sets it.
    Event<bool> OnChanged;

    void Click() override;
    void OnEnable() override;

private:
    void SwitchOffSiblings();

    bool on = false;
    bool exclusive = false;  // one of the exclusive ones under its parent is on, and a click doesn't switch it off
    Ref<SceneObject> whenOn, whenOff;
};

}
