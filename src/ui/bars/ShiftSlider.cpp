/*
 * Places the handle between two insets: in a space 200 wide, with left 10 and right 30, a fraction
 * of 0.5 gives x = 90.
 */
#include "ui/bars/ShiftSlider.h"

#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"

FIELDS(ShiftSlider, left, right, slider, space)

void ShiftSlider::SetValue(float fraction) {
    Slider::SetValue(fraction);
    if (!slider) return;
    if (!space) {
        space = slider->Parent();
        slider->SetAnchors(Anchors::At({0, 1}));
    }
    if (space)
        slider->SetAnchoredPosition({left + Value() * (space->Size().x - left - right), slider->AnchoredPosition().y});
}
