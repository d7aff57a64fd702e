#pragma once

#include "ui/bars/UIValueSlider.h"

// Its value is the seconds that remain of the maximum: the bar fills as they run out, and the caption tells them.
class UITimeSlider : public UIValueSlider {
    OBJECT(UITimeSlider, UIValueSlider)
protected:
    void SetValue(double seconds) override;
};
