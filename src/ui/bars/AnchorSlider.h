#pragma once

#include "ui/bars/Slider.h"

namespace Engine {
class Frame;
}

// Stretches a frame over that share of its parent's width. Today's bars are FillSliders.
class AnchorSlider : public Slider {
    OBJECT(AnchorSlider, Slider)
public:
    void SetValue(float fraction) override;

private:
    Ref<Frame> Image;  // its own, unless another is named
};
