/*
 * Blends the sprite's size from minSize at 0 to maxSize at 1, on both axes together.
 */
#include "ui/bars/SpriteSlider.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"

FIELDS(SpriteSlider, targetSprite, minSize, maxSize)

void SpriteSlider::SetValue(float fraction) {
    Slider::SetValue(fraction);
    if (targetSprite) targetSprite->SetSize(Lerp(minSize, maxSize, Value()));
}
