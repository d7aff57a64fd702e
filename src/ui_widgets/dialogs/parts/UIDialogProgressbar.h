#pragma once

#include "ui_widgets/dialogs/parts/UIDialogPart.h"

namespace Engine {
class Button;
class Image;
class Text;
}
class UIValueSlider;

// A bar: an amount, a storage's growth, or a running timer that may be sped up.
class UIDialogProgressbar : public UIDialogPart {
    OBJECT(UIDialogProgressbar, UIDialogPart)
public:
    void Init(UIDialog& dialog, const Element& record) override;

    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowAmount(const DialogElements::Progressbar& bar);
    void ClockTicked();
    void SpeedUp(UIDialog& dialog, const Element& record);

    Ref<Image> Icon;  // may be absent
    Ref<UIValueSlider> slider;
    Ref<Text> FillText;
    Ref<Button> SpeedUpButton;  // may be absent
    Ref<Text> SpeedUpPrice;

    std::shared_ptr<DialogElements::TimerProgressbar> currentTimer;  // until it is reached
};
