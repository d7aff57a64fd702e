/*
 * Passes each press and release on after the Button's own handling. Disabling sends a release even
 * without a press, so listeners must bear one.
 */
#include "ui/widgets/HoldableButton.h"

#include "engine/object/Fields.h"

FIELDS(HoldableButton, onPress, onRelease)

void HoldableButton::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    onPress(*this);
    OnPressed();
}

void HoldableButton::OnPointerUp(PointerEvent& event) {
    Button::OnPointerUp(event);
    Release();
}

void HoldableButton::OnDisable() {
    Button::OnDisable();
    Release();
}

void HoldableButton::Release() {
    onRelease(*this);
    OnReleased();
}
