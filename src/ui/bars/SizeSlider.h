#pragma once

#include "ui/bars/Slider.h"

namespace Engine {
class Frame;
}

// Narrows a frame from the width that it first had. Until a layout has given it one, the value waits.
// Today's bars are FillSliders.
class SizeSlider : public Slider {
    OBJECT(SizeSlider, Slider)
public:
    void SetValue(float fraction) override;

    void OnEnable() override;
    void OnDisable() override { retry.Stop(); }

private:
    bool Measure();
    void Draw();
    Routine DrawOnceSized();

    Ref<Frame> Image;  // its own, unless another is named
    bool InvertSlider = false;
    bool useSafeWidth = true;  // keeps round ends from running into each other
    float safeWidthPart = 0.1f;

    std::optional<Vector2> fullSize;
    bool isStretchedX = false, isStretchedY = false;
    bool awaitsSize = false;
    RoutineHandle retry;
};
