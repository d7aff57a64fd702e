#pragma once

#include "engine/ui/PointerEvent.h"
#include "engine/ui/Widget.h"

namespace Engine {

// Lets a finger move its content inside the content's parent, the viewport; a mask there hides what sticks out.
// Content that is smaller than the viewport rests where its pivot says.
class ScrollView : public Widget, public IDragHandler, public IWheelHandler {
    OBJECT(ScrollView, Widget)
public:
    Frame* Content() const { return content; }
    Frame& Viewport() const;
    bool Scrolls(Axis axis) const { return axis == AxisX ? horizontal : vertical; }

    // From 0, with the content's left or lower end in view, to 1; beyond them while it is pulled past an end.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Axis axis, float value);
    // How much of the content is in view, up to 1.
    Vector2 VisibleShare() const;
    // With the normalized position, at most once a frame, whoever moved or resized the content.
    Event<Vector2> OnScrolled;

    void SetVelocity(Vector2 value) { velocity = value; }
    void SetInertia(bool value) { inertia = value; }
    bool IsDragged() const { return finger.has_value(); }

    // A child that handles drags itself may hand them on to these.
    void OnDragPossible(PointerEvent&) override { velocity = {}; }
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnWheel(float notches) override;

    bool TakesTouches() const override { return true; }
    void OnLateFrame() override;
    void OnDisable() override;

private:
    // In the viewport's space, and at least as large as that.
    Rect ContentRect() const;
    // How far the content would lie past an end after a move.
    Vector2 Overshoot(Vector2 move) const;
    void Move(Vector2 move);
    void Glide(Axis axis, float seconds);

    Ref<Frame> content;
    bool horizontal = false, vertical = true, elastic = true, inertia = true;
    float deceleration = 0.135f;  // what is left of the speed after a second

    std::optional<int> finger;
    Vector2 grip;  // from the finger to the content's anchored position
    Vector2 velocity, lastPosition;
    Rect lastContent, lastView;
};

}
