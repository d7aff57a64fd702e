#pragma once

#include "presentation/Painted.h"
#include "presentation/tweens/ValueTween.h"

// Tints the object's graphic; else its sprite renderer, its renderer's own material, or an image below it.
class TweenColor : public ValueTween<Color> {
    OBJECT(TweenColor, UITweener)
public:
    TweenColor() : ValueTween(Color::White) {}
    static TweenColor& Begin(SceneObject& object, float duration, Color color);

    Color Value() override { return Target().GetColor().value_or(Color::Black); }
    void SetValue(Color value) override { Target().SetColor(value); }
    // Of what it tints.
    Material* GetMaterial() { return Target().GetMaterial(); }
    void SetMaterial(Material* value) { Target().SetMaterial(value); }

private:
    Painted& Target();

    std::optional<Painted> target;
};
