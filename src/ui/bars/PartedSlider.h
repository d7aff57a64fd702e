#pragma once

#include "ui/bars/Slider.h"

namespace Engine {
class LayoutElement;
}

// Shares a row between a full and an empty part. Today's bars are FillSliders.
class PartedSlider : public Slider {
    OBJECT(PartedSlider, Slider)
public:
    void SetValue(float fraction) override;

private:
    Ref<LayoutElement> fillPart, emptyPart;
};
