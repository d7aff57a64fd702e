#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// What the envelopes around a widget make of it.
struct Appearance {
    float alpha = 1;
    bool grey = false, touchable = true;
    std::optional<Rect> clip;     // in screen pixels
    std::optional<Matrix> shift;  // in the world; it moves the picture, not the place for the finger
};

// A widget that acts on everything at and below its object, without having any of it rebuilt.
class Envelope : public Widget {
    OBJECT(Envelope, Widget)
public:
    // The outer ones come first.
    virtual void Apply(Appearance& appearance) const = 0;
};

}
