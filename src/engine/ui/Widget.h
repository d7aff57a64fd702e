#pragma once

#include "engine/ui/Frame.h"

namespace Engine {

// The room that something asks of a layout along one axis.
struct LayoutSize {
    float min = 0, preferred = 0;
    float flexible = 0;  // its share of what is left over
};

// A part that works with its object's frame. Who overrides one of the hooks below calls the base's.
class Widget : public Component {
    OBJECT(Widget, Component)
public:
    Frame& GetFrame() const;

    // The frame's rectangle changed; also on hidden objects.
    virtual void OnResized() {}
    // Whether a touch inside the frame ends here.
    virtual bool TakesTouches() const { return false; }

    // A layout measures and then arranges all widths, and after that all heights. Children are measured before their
    // parents, and arranged after them.
    virtual void Measure(Axis) {}
    virtual std::optional<LayoutSize> ContentSize(Axis) const { return {}; }
    virtual void Arrange(Axis) {}

    void OnLoaded() override { GetFrame(); }
    void OnEnable() override { MarkChanged(); }
    void OnDisable() override { MarkChanged(); }
    void OnMemberAnimated() override;

private:
    void MarkChanged();

    mutable Ref<Frame> frame;
};

}
