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
    virtual void OnResized() { Repaint(); }
    // Whether a touch inside the frame ends here.
    virtual bool TakesTouches() const { return false; }
    // Whether it also takes a touch that misses it narrowly, when it is smaller than a finger.
    virtual bool TakesNearTouches() const { return false; }
    // Grows whenever it may look different, or lie elsewhere.
    uint64_t LookVersion() const { return uint64_t(lookVersion) + GetObject().PlacementVersion(); }

    // A layout measures and then arranges all widths, and after that all heights. Children are measured before their
    // parents, and arranged after them.
    virtual void Measure(Axis) {}
    virtual std::optional<LayoutSize> ContentSize(Axis) const { return {}; }
    virtual void Arrange(Axis) {}

    void OnLoaded() override { GetFrame(); }
    void OnEnable() override { MarkTreeChanged(); }
    void OnDisable() override { MarkTreeChanged(); }
    void OnMemberAnimated() override;

protected:
    // Its canvas has to be drawn anew.
    void Repaint() { ++lookVersion; }

private:
    void MarkTreeChanged();

    mutable Ref<Frame> frame;
    uint32_t lookVersion = 0;
};

}
