/*
 * Stores a clamped fraction and can ease it to a target; each step goes through the virtual
 * SetValue, so the derived class draws it.
 */
#include "ui/bars/Slider.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(Slider, value)

void Slider::SetValue(float fraction) { value = std::isnan(fraction) ? 0 : Clamp01(fraction); }

void Slider::SetAnimated(float target, float time, EaseType ease, bool useFixedUpdate) {
    // An older change would otherwise go on writing its values between the new ones.
    changing.Stop();
    if (IsActiveAndEnabled() && time > 0) StartRoutine(changing, Change(target, time, ease, useFixedUpdate));
    else SetValue(target);
}

Routine Slider::Change(float target, float time, EaseType ease, bool useFixedUpdate) {
    const float start = value;
    for (float progress = 0; progress < 1;) {
        SetValue(Ease(ease, start, target, progress));
        progress += (useFixedUpdate ? Clock::PhysicsStep : Clock::Delta()) / time;
        co_await (useFixedUpdate ? NextPhysicsStep() : NextFrame());
    }
    // The loop ends without drawing a progress of 1, so the exact target is set here.
    SetValue(target);
}
