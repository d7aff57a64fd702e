/*
 * Draws the share that has passed: 15 seconds left of 60 fill 0.75 of the bar.
 */
#include "ui/bars/UITimeSlider.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "ui/bars/Slider.h"

FIELDS(UITimeSlider)

void UITimeSlider::SetValue(double seconds) {
    if (Slider) Slider->SetValue(maxValue > 0 ? float((maxValue - seconds) / maxValue) : 1);
    if (Count) Count->SetText(Language::SecToTime(seconds));
}
