/*
 * Holds a stage next to the bar's fraction, derives the switcher's mode from the two, and passes a
 * click on with the stage.
 */
#include "ui/bars/UIMultistageItem.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "presentation/switching/ModeSwitcher.h"

FIELDS(UIMultistageItem, actionButton, modeSwitcher)

void UIMultistageItem::Init(float stage, float barFraction) {
    // Stored directly, since SetSliderValue could take the first fraction for a fall past the mark
    // and raise OnStageCompleted.
    sliderValue = barFraction;
    SetValue(stage);
    Init();
}

void UIMultistageItem::SetValue(float stage) {
    value = stage;
    DeriveMode();
}

void UIMultistageItem::SetSliderValue(float barFraction) {
    const float old = std::exchange(sliderValue, barFraction);
    DeriveMode();
    // With a mark at 0.5, a move from 0.7 to 0.5 raises the event, but one from 0.5 to 0.3 does
    // not.
    if (old > value && value >= barFraction) OnStageCompleted();
}

int UIMultistageItem::Mode() const { return modeSwitcher ? modeSwitcher->Mode() : 0; }

void UIMultistageItem::SetMode(int mode) {
    if (modeSwitcher) modeSwitcher->SetMode(mode);
}

void UIMultistageItem::Click() { OnClick(actionButton->GetObject(), value); }

void UIMultistageItem::OnEnable() {
    if (actionButton) actionButton->OnClick.AddOnce<&UIMultistageItem::Click>(this);
}

void UIMultistageItem::OnDisable() {
    if (actionButton) actionButton->OnClick.Remove<&UIMultistageItem::Click>(this);
}
