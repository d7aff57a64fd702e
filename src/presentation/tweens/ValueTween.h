/*
 * Turns the eased factor into a value between two ends and writes it through SetValue, leaving
 * derived classes to say how the property is read and written.
 */
#pragma once

#include "presentation/tweens/UITweener.h"

// A tween between two values of one property.
template <class T> class ValueTween : public UITweener {
public:
    T from, to;

    virtual T Value() = 0;
    virtual void SetValue(T value) = 0;

    void SetStartToCurrentValue() override { from = Value(); }
    void SetEndToCurrentValue() override { to = Value(); }
    void SetCurrentValueToStart() { SetValue(from); }
    void SetCurrentValueToEnd() { SetValue(to); }

protected:
    explicit ValueTween(T neutral) : from(neutral), to(neutral) {}
    void OnUpdate(float eased, bool) override { SetValue(Lerp(from, to, eased)); }

    template <class Tween> static Tween& BeginTowards(SceneObject& object, float duration, T target) {
        Tween& tween = Begin<Tween>(object, duration);
        // Read after Begin has rewound the tween but before EndIfInstant, which for a duration of
        // zero or less writes the target at once.
        tween.from = tween.Value();
        tween.to = target;
        tween.EndIfInstant();
        return tween;
    }
};
