#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// Places its object's active children. Distances count from the left and from the top.
class LayoutGroup : public Widget {
    OBJECT(LayoutGroup, Widget)
public:
    const Margins& Padding() const { return padding; }

    // Gathers the members when widths are measured.
    void Measure(Axis axis) override;
    std::optional<LayoutSize> ContentSize(Axis axis) const override { return measured[axis]; }

protected:
    // The children that take part; they hold for the passes of one layout.
    const std::vector<Frame*>& Members() const { return members; }
    void Report(Axis axis, LayoutSize size) { measured[axis] = size; }
    // 0 at the left or the top, 1 at the other end.
    float Alignment(Axis axis) const { return axis == AxisX ? align.Center().x : 1 - align.Center().y; }
    // The size inside the padding.
    float Room(Axis axis) const { return GetFrame().Size()[axis] - padding.Sum()[axis]; }
    // Where something of that length begins.
    float StartOffset(Axis axis, float length) const;
    static void Place(Frame& member, Axis axis, float start, float length);

private:
    Margins padding;
    Anchors align;  // where the children gather when there is room to spare

    std::vector<Frame*> members;
    std::array<LayoutSize, 2> measured;
};

}
