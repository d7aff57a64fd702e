/*
 * Turns presses into a sunk look and clicks into calls. The state between them is "sunk": a press
 * sets it to 1, the routine started by the release brings it back to 0, and each change repaints,
 * so that Apply can move the tree by it.
 */
#include "engine/ui/Button.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Panel.h"

namespace Engine {

FIELDS(Button, onClick, interactable, sinks, face)

static constexpr float riseSeconds = 0.1f, pressedScale = 0.94f;

void Button::RemoveAllListeners() {
    OnClick.Clear();
    listeners.clear();
}

// Listeners often fill the list anew; those of this click are the ones from before it.
void Button::Click() {
    if (!interactable) return;
    const std::vector<Callback<>> called = listeners;
    const Event<> subscribers = OnClick;
    onClick(*this);
    subscribers();
    for (const Callback<>& listener : called) listener();
}

void Button::SetInteractable(bool value) {
    if (std::exchange(interactable, value) != value) Repaint();
}

void Button::OnPointerDown(PointerEvent&) {
    if (!interactable) return;
    pressed = true;
    // A rise from the press before would otherwise go on lifting the button under the finger.
    rising.Stop();
    if (sinks) SetSunk(1);
}

void Button::OnPointerUp(PointerEvent&) {
    if (std::exchange(pressed, false)) StartRoutine(rising, Rise());
}

// Falls evenly from 1 to 0 within 0.1 s: a frame of 0.02 s takes off 0.2. One that never sank ends
// at once.
Routine Button::Rise() {
    while (sunk > 0) {
        co_await NextFrame();
        SetSunk(MoveTowards(sunk, 0, Clock::UnscaledDelta() / riseSeconds));
    }
}

Panel* Button::Face() const { return face ? face.Get() : GetComponent<Panel>(); }

void Button::SetSunk(float value) {
    if (std::exchange(sunk, value) == value) return;
    if (Panel* panel = Face()) panel->SetEdgeClosed(sunk);
    Repaint();
}

void Button::Apply(Appearance& appearance) const {
    appearance.grey |= !interactable;
    if (sunk <= 0) return;
    const SceneObject& object = GetObject();
    // Builds on the shift of the envelopes around it, so that a button within a moved tree keeps
    // that movement as well.
    Matrix shift = appearance.shift.value_or(Matrix(1));
    if (Panel* panel = Face(); panel && panel->Edge() > 0) {
        appearance.shift = glm::translate(shift, Vector3(object.LocalToWorld()[1]) * -panel->Edge() * sunk);
    } else {
        Vector3 center = object.ToWorld({GetFrame().GetRect().Center(), 0});
        // At half the way the scale is 0.97. Moving to the center and back makes it shrink around
        // its middle.
        Vector3 scale(Lerp(1.f, pressedScale, sunk));
        appearance.shift = glm::translate(glm::scale(glm::translate(shift, center), scale), -center);
    }
}

void Button::OnDisable() {
    Envelope::OnDisable();
    // A release that comes after this starts no routine.
    pressed = false;
    SetSunk(0);
}

}
