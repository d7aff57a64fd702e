#pragma once

#include "engine/anim/Easing.h"
#include "engine/scene/Component.h"

// Shows a fraction from 0 to 1. Each derived class is one way to draw it, and stores the value through this one first.
class Slider : public Component {
    OBJECT(Slider, Component)
public:
    float Value() const { return value; }
    virtual void SetValue(float fraction) = 0;
    // At once when it is hidden or switched off.
    void SetAnimated(float target, float time, EaseType ease = EaseType::Linear, bool useFixedUpdate = false);

private:
    Routine Change(float target, float time, EaseType ease, bool useFixedUpdate);

    float value = 0;
    RoutineHandle changing;
};
