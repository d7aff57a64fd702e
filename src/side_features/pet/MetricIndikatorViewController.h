#pragma once

#include "engine/object/Listening.h"
#include "side_features/pet/MetricSettings.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
class Graphic;
class Image;
class Sprite;
}
class ModeSwitcher;
class UIValueSlider;

// How far a need of a pet is met. A tap on it chooses that need.
class MetricIndikatorViewController : public GUIItem {
    OBJECT(MetricIndikatorViewController, GUIItem)
public:
    enum class ModeFill { Empty, Fill };
    enum class ModeSelect { Default, Selected };

    // The need that is chosen now.
    static inline Event<MetricSettings&> OnActivate;

    using GUIItem::Init;
    void Init(MetricSettings& metric, Sprite* sprite);
    void Deinit() override;
    // Of other needs nothing is shown.
    void SetValue(const MetricSettings& metric, bool instant);

    ModeSelect SelectState() const;
    void SetSelectState(ModeSelect value);
    ModeFill FillState() const;
    void SetFillState(ModeFill value);

    void OnLoaded() override;

private:
    void OnChanged(MetricSettings& metric) { SetValue(metric, false); }
    void OnChosen(MetricSettings& metric);
    void Choose();

    std::vector<Color> fillColor;  // from empty to full
    Ref<Graphic> sliderLine;
    Ref<UIValueSlider> slider;
    Ref<ModeSwitcher> fillIndicatorSwitcher, _modeSwitcher;
    Ref<Image> icon;
    Ref<Button> button;

    Ref<MetricSettings> targetMetric;
    float colorStep = 1;  // the share of the maximum that each colour stands for
    Listening heard{this};
};
