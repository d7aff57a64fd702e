#pragma once

#include "ui/bars/Slider.h"

namespace Engine {
class Frame;
}

// Moves a handle along a track. Today's bars are FillSliders.
class ShiftSlider : public Slider {
    OBJECT(ShiftSlider, Slider)
public:
    void SetValue(float fraction) override;

private:
    float left = 0, right = 0;  // what the handle keeps from the track's ends
    Ref<Frame> slider;
    Ref<Frame> space;  // without one it is the handle's parent, and the handle is anchored at its upper left corner
};
