/*
 * Moves the value a little each step towards the bound of the current direction, hands it to the
 * callback and reports when it has arrived. Playing chooses the speed before the base class
 * starts.
 */
#include "presentation/tweens/FloatLinearTweener.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(FloatLinearTweener, value, from, to, forwardSpeed, reverseSpeed)

void FloatLinearTweener::Set(float value, float from, float to, float forwardSpeed, float reverseSpeed,
                             Callback<float> onApplyValue, Callback<bool> onFinished) {
    this->value = value;
    this->from = from;
    this->to = to;
    this->forwardSpeed = forwardSpeed;
    this->reverseSpeed = reverseSpeed;
    this->onApplyValue = std::move(onApplyValue);
    this->onFinished = std::move(onFinished);
}

void FloatLinearTweener::PlayForward() {
    speed = forwardSpeed;
    Tweener::PlayForward();
}

void FloatLinearTweener::PlayReverse() {
    speed = reverseSpeed;
    Tweener::PlayReverse();
}

void FloatLinearTweener::ResetToBeginning() {
    Tweener::ResetToBeginning();
    value = from;
    ApplyValue();
}

void FloatLinearTweener::SetToFinished() {
    Tweener::SetToFinished();
    value = to;
    ApplyValue();
}

bool FloatLinearTweener::Tween(float target) {
    // Lands on the target instead of passing it, so the exact comparison below can hold: from 0 to
    // 1 at speed 4, steps of 0.1 s give 0.4, 0.8 and 1.
    value = MoveTowards(value, target, Clock::Delta() * speed);
    ApplyValue();
    return value == target;
}
