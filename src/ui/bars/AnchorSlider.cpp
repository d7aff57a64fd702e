/*
 * Shows a value by moving only the right anchor of a frame; the other anchors stay.
 */
#include "ui/bars/AnchorSlider.h"

#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"

FIELDS(AnchorSlider, Image)

void AnchorSlider::SetValue(float fraction) {
    Slider::SetValue(fraction);
    if (!Image) Image = &Frame::Of(GetObject());
    Anchors anchors = Image->GetAnchors();
    anchors.max.x = Value();
    Image->SetAnchors(anchors);
}
