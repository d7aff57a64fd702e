#pragma once

#include "ui/bars/Slider.h"

namespace Engine {
class SpriteRenderer;
}

// A bar in the world: it resizes a sliced or tiled sprite. Today's bars are FillSliders.
class SpriteSlider : public Slider {
    OBJECT(SpriteSlider, Slider)
public:
    void SetValue(float fraction) override;

private:
    Ref<SpriteRenderer> targetSprite;
    Vector2 minSize, maxSize;
};
