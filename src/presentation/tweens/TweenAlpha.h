#pragma once

#include "presentation/Painted.h"
#include "presentation/tweens/ValueTween.h"

// Fades the object's interface group; else its sprite renderer, its renderer's own material, or a group below it.
class TweenAlpha : public ValueTween<float> {
    OBJECT(TweenAlpha, UITweener)
public:
    TweenAlpha() : ValueTween(1) {}
    static TweenAlpha& Begin(SceneObject& object, float duration, float alpha);

    float Value() override { return Target().GetColor().value_or(Color::White).a; }
    void SetValue(float value) override;

private:
    const Painted& Target();

    std::optional<Painted> target;
};
