#pragma once

#include "ui/bars/Slider.h"

namespace Engine {
class Image;
}

// Shows that share of an image.
class FillSlider : public Slider {
    OBJECT(FillSlider, Slider)
public:
    void SetValue(float fraction) override;

private:
    Ref<Image> fillImage;
    Vector2 fillBorders{0, 1};  // how much of the image an empty and a full bar show
};
