#pragma once

#include "ui/bars/UIValueSlider.h"

class GUIList;
class UIMultistageItem;

// A bar with marks that can be tapped.
class UIMultistageSlider : public UIValueSlider {
    OBJECT(UIMultistageSlider, UIValueSlider)
public:
    // With the mark's button and its fraction.
    Event<SceneObject&, float> OnDelimiterClick;

    // Only fractions between 0 and 1 get a mark.
    void SetStages(std::vector<float> fractions);

    void OnEnable() override;
    void OnDisable() override;

private:
    void RebuildMarks();
    void Place(SceneObject& mark, float stage);
    void UpdateMarks();
    float TargetFraction() const;
    void OnMarkClick(SceneObject& button, float stage) { OnDelimiterClick(button, stage); }

    bool isSliderInverted = false;  // the marks count from the right
    Ref<GUIList> delimiterList;
    std::vector<float> stages;

    float parentWidth = -1;
    std::vector<Ref<UIMultistageItem>> delimiterItems;
};
