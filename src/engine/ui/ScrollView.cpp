/*
 * Moves a content frame within its viewport by drag, wheel and glide, all of which end in Move,
 * where an axis that doesn't scroll is dropped. Overshoot tells each of them how far a move would
 * go past an end. Once a frame OnLateFrame updates the layout, then measures the speed under a
 * finger or lets the content glide, and at last reports any change of the rectangles.
 */
#include "engine/ui/ScrollView.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Layout.h"

namespace Engine {

FIELDS(ScrollView, content, horizontal, vertical, elastic, inertia, deceleration)

namespace {

constexpr float springRate = 12, brakeRate = 30, trackingRate = 20;  // per second
constexpr float restDistance = 0.1f, restSpeed = 5, wheelStep = 80;

// The further it is pulled, the less it gives, and never more than the view's length.
float Stretched(float pull, float viewLength) {
    constexpr float give = 0.55f;
    // A pull of 100 in a view of 200 gives 55 * 200 / 255, about 43. The test for zero avoids 0 /
    // 0 in a view without length.
    return pull == 0 ? 0 : pull * give * viewLength / (std::abs(pull) * give + viewLength);
}

}

Frame& ScrollView::Viewport() const {
    Frame* parent = content ? content->Parent() : nullptr;
    return parent ? *parent : GetFrame();
}

Rect ScrollView::ContentRect() const {
    const Rect& view = Viewport().GetRect();
    if (!content) return view;
    // Smaller content counts as being as large as the view, laid around its pivot, so it has no
    // range to scroll.
    Vector2 size = glm::max(content->Size() * Vector2(content->GetObject().LocalScale()), view.Size());
    Vector2 min = Vector2(content->GetObject().LocalPosition()) - size * content->Pivot();
    return Rect::Between(min, min + size);
}

Vector2 ScrollView::Overshoot(Vector2 move) const {
    Rect rect = ContentRect(), view = Viewport().GetRect();
    // Positive past the left or lower end, negative past the other; subtracting it from the move
    // brings the content back to the end. Content from -50 to 150 in a view from 0 to 100, moved
    // by 60, gives 10.
    return glm::max(rect.Min() + move - view.Min(), 0.f) + glm::min(rect.Max() + move - view.Max(), 0.f);
}

void ScrollView::Move(Vector2 move) {
    if (content) content->SetAnchoredPosition(content->AnchoredPosition() + move * Vector2(horizontal, vertical));
}

Vector2 ScrollView::NormalizedPosition() const {
    Rect rect = ContentRect(), view = Viewport().GetRect();
    // An axis with nothing to scroll reports the left or the upper end.
    Vector2 range = rect.Size() - view.Size(), position(0, 1);
    for (Axis axis : BothAxes)
        if (range[axis] > restDistance) position[axis] = (view.Min()[axis] - rect.Min()[axis]) / range[axis];
    return position;
}

void ScrollView::SetNormalizedPosition(Axis axis, float value) {
    // The position depends on the content's size, so pending layout must be done first.
    Layout::Update();
    Rect rect = ContentRect(), view = Viewport().GetRect();
    Vector2 move;
    move[axis] = (view.Min() - (rect.Size() - view.Size()) * value - rect.Min())[axis];
    Move(move);
    velocity[axis] = 0;
}

Vector2 ScrollView::VisibleShare() const {
    return glm::max(Viewport().Size(), restDistance) / glm::max(ContentRect().Size(), restDistance);
}

void ScrollView::OnDragBegin(PointerEvent& event) {
    auto point = Viewport().ScreenToLocal(event.position);
    // The first finger keeps the content until it lets go; others are ignored.
    if (finger || !point || !content || !IsActiveAndEnabled()) return;
    finger = event.finger;
    grip = content->AnchoredPosition() - *point;
}

void ScrollView::OnDrag(PointerEvent& event) {
    auto point = Viewport().ScreenToLocal(event.position);
    if (finger != event.finger || !point || !content) return;
    // The target comes from the grip and not from the last step, so the pull is the finger's whole
    // way past the end and is never stretched twice.
    Vector2 move = *point + grip - content->AnchoredPosition(), pull = Overshoot(move);
    for (Axis axis : BothAxes)
        move[axis] += (elastic ? Stretched(pull[axis], Viewport().Size()[axis]) : 0) - pull[axis];
    Move(move);
}

void ScrollView::OnDragEnd(PointerEvent& event) {
    if (finger != event.finger) return;
    finger.reset();
    // The content still springs back from beyond an end, as Glide does that without any speed.
    if (!inertia) velocity = {};
}

void ScrollView::OnWheel(float notches) {
    Vector2 move = (vertical ? Vector2(0, -notches) : Vector2(notches, 0)) * wheelStep;
    velocity = {};
    // The wheel stops at the ends, even when the view is elastic.
    Move(move - Overshoot(move));
}

void ScrollView::Glide(Axis axis, float seconds) {
    Vector2 move;
    move[axis] = velocity[axis] * seconds;
    float past = Overshoot(move)[axis];
    if (std::abs(past) < restDistance / 10) {
        // The power makes the slowing independent of the frame rate: at 0.135, a speed of 1000 is
        // 135 after a second, however many frames that took.
        velocity[axis] *= std::pow(deceleration, seconds);
    } else if (!elastic || std::abs(past) < restDistance) {
        move[axis] -= past;
        velocity[axis] = 0;
    } else {
        // In a frame of 1/60 s about 18% of the way back is made, and the speed falls to about
        // 61%.
        move[axis] -= past * (1 - std::exp(-springRate * seconds));
        velocity[axis] *= std::exp(-brakeRate * seconds);
    }
    if (std::abs(velocity[axis]) < restSpeed) velocity[axis] = 0;
    Move(move);
}

void ScrollView::OnLateFrame() {
    if (!content) return;
    // Rows that came in this frame count already.
    Layout::Update();
    if (float seconds = Clock::UnscaledDelta(); seconds > 0 && finger) {
        // Blending over several frames keeps one uneven frame from deciding the speed at release.
        velocity = Lerp(velocity, (content->AnchoredPosition() - lastPosition) / seconds, trackingRate * seconds);
    } else if (seconds > 0) {
        for (Axis axis : BothAxes)
            if (Scrolls(axis)) Glide(axis, seconds);
    }
    lastPosition = content->AnchoredPosition();

    Rect rect = ContentRect(), view = Viewport().GetRect();
    // Comparing both rectangles also catches a resize or a move from elsewhere.
    if (rect == lastContent && view == lastView) return;
    lastContent = rect;
    lastView = view;
    OnScrolled(NormalizedPosition());
}

void ScrollView::OnDisable() {
    Widget::OnDisable();
    // A drag that is cut off by hiding gets no end event, and a finger left here would block every
    // later drag.
    finger.reset();
    velocity = {};
}

}
