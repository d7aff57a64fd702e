#pragma once

#include "ui/bars/Slider.h"

// Squeezes an object along x, towards its pivot. Today's bars are FillSliders.
class ScaleSlider : public Slider {
    OBJECT(ScaleSlider, Slider)
public:
    void SetValue(float fraction) override;

private:
    Ref<SceneObject> fillRect;
};
