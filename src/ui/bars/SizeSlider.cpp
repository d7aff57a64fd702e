/*
 * Sets a frame's width to a share of a size that is measured once, and tries again each frame
 * while that size is still zero.
 */
#include "ui/bars/SizeSlider.h"

#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"

FIELDS(SizeSlider, Image, InvertSlider, useSafeWidth, safeWidthPart)

void SizeSlider::SetValue(float fraction) {
    Slider::SetValue(fraction);
    awaitsSize = !fullSize && !Measure();
    if (!awaitsSize) Draw();
    else if (!retry) StartRoutine(retry, DrawOnceSized());
}

void SizeSlider::OnEnable() {
    // Disabling stops the retry, so a value that still waits has to be set again here.
    if (awaitsSize) SetValue(Value());
}

bool SizeSlider::Measure() {
    if (!Image) Image = &Frame::Of(GetObject());
    const Vector2 size = Image->Size();
    if (size.x <= 0 || size.y <= 0) return false;
    fullSize = size;
    isStretchedX = Image->GetAnchors().Stretches(AxisX);
    isStretchedY = Image->GetAnchors().Stretches(AxisY);
    return true;
}

void SizeSlider::Draw() {
    if (!Image) return;
    float share = InvertSlider ? 1 - Value() : Value();
    if (useSafeWidth) share = std::max(share, safeWidthPart);
    // A stretched axis counts its size from the span of its anchors: a share of 0.25 of 200 is
    // -150 there, and 50 otherwise.
    Image->SetSizeDelta({(isStretchedX ? share - 1 : share) * fullSize->x, isStretchedY ? 0 : fullSize->y});
}

Routine SizeSlider::DrawOnceSized() {
    while (awaitsSize) {
        co_await NextFrame();
        SetValue(Value());
    }
}
