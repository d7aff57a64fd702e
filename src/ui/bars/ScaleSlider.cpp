/*
 * Writes the stored fraction into the x scale and leaves y and z alone.
 */
#include "ui/bars/ScaleSlider.h"

#include "engine/object/Fields.h"

FIELDS(ScaleSlider, fillRect)

void ScaleSlider::SetValue(float fraction) {
    Slider::SetValue(fraction);
    if (!fillRect) return;
    const Vector3 scale = fillRect->LocalScale();
    fillRect->SetLocalScale({Value(), scale.y, scale.z});
}
