#pragma once

#include "ui/bars/Slider.h"

namespace Engine {
class LayoutElement;
}

// Shares a row between a full and an empty part.
class PartedSlider : public Slider {
    OBJECT(PartedSlider, Slider)
public:
    void SetValue(float fraction) override;

private:
    Ref<LayoutElement> fillPart, emptyPart;
};
