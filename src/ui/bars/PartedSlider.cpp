/*
 * Draws the fraction as two flexible widths that add up to 10000, so 0.25 gives 2500 and 7500.
 */
#include "ui/bars/PartedSlider.h"

#include "engine/object/Fields.h"
#include "engine/ui/LayoutElement.h"

FIELDS(PartedSlider, fillPart, emptyPart)

static constexpr float Shares = 10000;

void PartedSlider::SetValue(float fraction) {
    Slider::SetValue(fraction);
    if (fillPart) fillPart->SetFlexible(AxisX, Value() * Shares);
    if (emptyPart) emptyPart->SetFlexible(AxisX, (1 - Value()) * Shares);
}
