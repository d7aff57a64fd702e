/*
 * Shows one need of a pet as a slider, its colour and a full-or-empty mark, and lets a tap choose
 * that need. Init ties the item to a need and starts the listening that Deinit ends. From then on
 * UITamagochi::OnMetricStateChanged leads to SetValue, which drops needs other than its own, and
 * the shared OnActivate makes each listening indicator compare the chosen need with its own, so
 * that the old mark goes as the new one comes.
 */
#include "side_features/pet/MetricIndikatorViewController.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "presentation/switching/ModeSwitcher.h"
#include "side_features/pet/UITamagochi.h"
#include "ui/bars/UIValueSlider.h"

FIELDS(MetricIndikatorViewController, fillColor, sliderLine, slider, fillIndicatorSwitcher, icon, _modeSwitcher, button)

void MetricIndikatorViewController::OnLoaded() {
    GUIItem::OnLoaded();
    if (!_modeSwitcher) _modeSwitcher = GetComponent<ModeSwitcher>();
    if (!button) button = GetComponent<Button>();
}

void MetricIndikatorViewController::Init(MetricSettings& metric, Sprite* sprite) {
    GUIItem::Init();
    targetMetric = &metric;
    if (!fillColor.empty()) colorStep = 1 / float(fillColor.size());
    icon->SetSprite(sprite);
    SetValue(metric, true);
    heard.To<&Self::Choose>(button->OnClick);
    heard.To<&Self::OnChanged>(UITamagochi::OnMetricStateChanged);
    heard.To<&Self::OnChosen>(OnActivate);
}

void MetricIndikatorViewController::Deinit() {
    heard.Stop();
    GUIItem::Deinit();
}

void MetricIndikatorViewController::SetValue(const MetricSettings& metric, bool instant) {
    if (&metric != targetMetric) return;
    // A count that began anew in every frame of a caress would never arrive.
    if (instant || slider->RealValue() != metric.Current()) slider->Set(metric.Current(), metric.max, instant);
    const float share = float(metric.Current()) / float(std::max(metric.max, 1));
    // With 4 colours a step is 0.25, so 6 of 12 gives 0.5 / 0.25 = 2, the third colour. A full
    // need gives 4, one past the end, hence the clamped lookup.
    if (!fillColor.empty()) sliderLine->SetColor(ExList::GetClamped(fillColor, int64_t(share / colorStep)));
    SetFillState(metric.IsFull() ? ModeFill::Fill : ModeFill::Empty);
}

void MetricIndikatorViewController::Choose() {
    if (!targetMetric) return;
    // The mark moves at once. If something is being dragged, SelectMetric raises OnActivate again
    // with the need that stays chosen, and the mark goes back.
    OnActivate(*targetMetric);
    UITamagochiController::SelectActiveMetric(*targetMetric);
}

void MetricIndikatorViewController::OnChosen(MetricSettings& metric) {
    SetSelectState(&metric == targetMetric ? ModeSelect::Selected : ModeSelect::Default);
}

MetricIndikatorViewController::ModeSelect MetricIndikatorViewController::SelectState() const {
    return ModeSelect(_modeSwitcher->Mode());
}
void MetricIndikatorViewController::SetSelectState(ModeSelect value) { _modeSwitcher->SetMode(value); }

MetricIndikatorViewController::ModeFill MetricIndikatorViewController::FillState() const {
    return ModeFill(fillIndicatorSwitcher->Mode());
}
void MetricIndikatorViewController::SetFillState(ModeFill value) { fillIndicatorSwitcher->SetMode(value); }
