#include "ui/bars/FillSlider.h"

#include "engine/object/Fields.h"
#include "engine/ui/Image.h"

FIELDS(FillSlider, fillImage, fillBorders)

void FillSlider::SetValue(float fraction) {
    Slider::SetValue(fraction);
    // With borders of 0.2 and 1, a value of 0.5 fills 0.6 of the image.
    if (fillImage) fillImage->SetFillAmount(Lerp(fillBorders.x, fillBorders.y, Value()));
}
