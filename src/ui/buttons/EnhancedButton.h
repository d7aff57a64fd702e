#pragma once

#include "engine/ui/PointerEvent.h"
#include "ui/buttons/EnhancedButtonSettings.h"

namespace Engine {
class Material;
}
class TweenColor;
class TweenScale;
class UITweener;

// While a finger is held on its widget, chosen parts shrink and light up; the press sounds. Rest values that data
// leaves out are those that the parts have when the button wakes.
class EnhancedButton : public Component, public IPressHandler {
    OBJECT(EnhancedButton, Component)
public:
    // True for a press, false for a release. Hiding the button counts as a release.
    Event<bool> OnTap;

    void OnPress(bool pressed);
    // Puts all parts to rest at once.
    void UpdateScale();
    std::vector<UITweener*> GetTweenerList() const;

    void OnPointerDown(PointerEvent&) override { OnPress(true); }
    void OnPointerUp(PointerEvent&) override { OnPress(false); }
    void OnWake() override;
    void OnEnable() override { UpdateScale(); }
    void OnDisable() override { OnPress(false); }

private:
    void CompleteRestValues();
    void PrepareScaleTween(size_t index);
    void PrepareColorTween(size_t index);
    void RestoreColor(size_t index);
    bool Halt(UITweener* tween) const;

    int buttonType = 0;
    std::vector<Ref<TweenScale>> scaleTweener;
    std::vector<Vector3> startScale;
    std::vector<Ref<TweenColor>> colorTweener;
    std::vector<Color> startColor;
    std::vector<Ref<Material>> startMaterial;
    bool isCustom = false;  // the colour tweens keep their own colours

    EnhancedButtonSettings::Settings settings;
};
