#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// Tells the group above what its object needs. What is negative is left to the frame and the content.
class LayoutElement : public Widget {
    OBJECT(LayoutElement, Widget)
public:
    // It stays out of the group, and where its anchors put it.
    bool IsIgnored() const { return ignore; }
    void SetIgnored(bool value);

    virtual float Min(Axis axis) const { return axis == AxisX ? minWidth : minHeight; }
    virtual float Preferred(Axis axis) const { return axis == AxisX ? width : height; }
    virtual float Flexible(Axis axis) const { return axis == AxisX ? flexibleWidth : flexibleHeight; }
    void SetPreferred(Axis axis, float value) { Set(axis == AxisX ? width : height, value); }
    void SetFlexible(Axis axis, float value) { Set(axis == AxisX ? flexibleWidth : flexibleHeight, value); }

    LayoutSize Overrule(Axis axis, LayoutSize size) const;

private:
    void Set(float& member, float value);

    bool ignore = false;
    float minWidth = -1, minHeight = -1, width = -1, height = -1, flexibleWidth = -1, flexibleHeight = -1;
};

}
