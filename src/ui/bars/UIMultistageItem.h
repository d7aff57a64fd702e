#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
}
class ModeSwitcher;

// A stage's mark on a UIMultistageSlider: mode 1 once the bar has reached it, else 0.
class UIMultistageItem : public GUIItem {
    OBJECT(UIMultistageItem, GUIItem)
public:
    // The bar fell from above the mark to it, or below.
    Event<> OnStageCompleted;
    // With its button and its fraction.
    Event<SceneObject&, float> OnClick;

    using GUIItem::Init;
    void Init(float stage, float barFraction);

    float Value() const { return value; }
    void SetValue(float stage);
    float SliderValue() const { return sliderValue; }
    void SetSliderValue(float barFraction);
    int Mode() const;
    void SetMode(int mode);

    void OnEnable() override;
    void OnDisable() override;

private:
    void DeriveMode() { SetMode(value <= sliderValue ? 1 : 0); }
    void Click();

    Ref<Button> actionButton;
    Ref<ModeSwitcher> modeSwitcher;

    float value = 0, sliderValue = 0;
};
