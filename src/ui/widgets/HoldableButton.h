#pragma once

#include "engine/ui/Button.h"

// A button that also tells when the finger comes and goes. Hiding it counts as a release, so that no hold stays open.
class HoldableButton : public Button {
    OBJECT(HoldableButton, Button)
public:
    // After what data names in "onPress" and "onRelease".
    Event<> OnPressed, OnReleased;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDisable() override;

private:
    void Release();

    NamedCalls onPress, onRelease;
};
