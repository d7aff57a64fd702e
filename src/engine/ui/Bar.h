#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

class Image;

// Shows a share from 0 to 1 by filling an image.
class Bar : public Widget {
    OBJECT(Bar, Widget)
public:
    float Value() const { return value; }
    void SetValue(float share);

    void OnEnable() override;
    void OnMemberAnimated() override { SetValue(value); }

private:
    float value = 0;
    Ref<Image> fill;
};

}
