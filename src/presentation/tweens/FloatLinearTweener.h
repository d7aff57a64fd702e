#pragma once

#include "presentation/tweens/Tweener.h"

// Moves a number between two bounds at a steady speed, in units a second of game time.
class FloatLinearTweener : public Tweener {
    OBJECT(FloatLinearTweener, Tweener)
public:
    float value = 0, from = 0, to = 0;
    float forwardSpeed = 0, reverseSpeed = 0;
    Callback<float> onApplyValue;

    // Applies and starts nothing.
    void Set(float value = 0, float from = 0, float to = 1, float forwardSpeed = 1, float reverseSpeed = 1,
             Callback<float> onApplyValue = {}, Callback<bool> onFinished = {});

    void PlayForward() override;
    void PlayReverse() override;
    void ResetToBeginning() override;
    void SetToFinished() override;

protected:
    bool TweenForward() override { return Tween(to); }
    bool TweenReverse() override { return Tween(from); }
    void ApplyValue() override { onApplyValue(value); }

private:
    bool Tween(float target);

    float speed = 0;
};
