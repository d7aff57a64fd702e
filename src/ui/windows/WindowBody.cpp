/*
 * Place works out scale and position from the frame's size, the room around it and the animated
 * pop and slide. FollowScreen first picks the size for the screen's orientation, then calls Place.
 */
#include "ui/windows/WindowBody.h"

#include "engine/object/Fields.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"

FIELDS(WindowBody, portraitSize, portraitRise, clearance, pop, slide)

void WindowBody::OnWake() {
    // Kept before FollowScreen can put the portrait size in its place.
    landscapeSize = GetFrame().Size();
    Screen::OnResized.Add<&WindowBody::FollowScreen>(this);
    if (Frame* room = GetFrame().Parent()) room->OnResized.Add<&WindowBody::Place>(this);
    FollowScreen();
}

void WindowBody::FollowScreen() {
    Frame& frame = GetFrame();
    for (Axis axis : BothAxes)
        if (portraitSize && !frame.GetAnchors().Stretches(axis))
            frame.SetSize(axis, (Screen::IsPortrait() ? *portraitSize : *landscapeSize)[axis]);
    Place();
}

float WindowBody::CoveredFromBelow() const {
    const Frame& frame = GetFrame();
    const float rise = Screen::IsPortrait() ? portraitRise : 0;
    // Adding the applied drop back takes out the slide, so the foot comes out the same in
    // mid-slide.
    const float foot = frame.AnchoredPosition().y + appliedDrop + rise;
    return (foot + frame.Size().y * GetObject().LocalScale().y) * Canvas::ScaleFactor();
}

void WindowBody::SetPortraitRise(float value) {
    portraitRise = value;
    Place();
}

Rect WindowBody::Head() const {
    constexpr float above = 46, below = 36;  // the upper edge, which both sit on
    const Rect whole = GetFrame().ScreenRect();
    const float scale = whole.height / GetFrame().Size().y;
    return {whole.x, whole.Max().y - below * scale, whole.width, (above + below) * scale};
}

void WindowBody::Place() {
    // A call before OnWake does nothing; waking places the window itself.
    if (!landscapeSize) return;
    Frame& frame = GetFrame();
    const Frame* parent = frame.Parent();  // smaller than the screen while a banner shows
    const Vector2 room = parent ? parent->Size() : Vector2(Screen::Size()) / Canvas::ScaleFactor();
    // Starting at 1, it only ever shrinks: a height of 704 with 48 clear on each side needs 800,
    // so a room of 600 gives 0.75.
    float fit = 1;
    for (Axis axis : BothAxes)
        if (!frame.GetAnchors().Stretches(axis))
            fit = std::min(fit, room[axis] / (frame.Size() + 2.f * clearance)[axis]);
    GetObject().SetLocalScale({fit * pop, fit * pop, 1});

    // By the difference, since a window may be moved by its own code too.
    float rise = Screen::IsPortrait() ? portraitRise : 0;
    // With fit 1, height 400, clearance 48 and rise 100, slide 0 gives -100, which lifts the
    // window, and slide 1 gives 496.
    float drop = slide * (fit * (frame.Size().y + 2 * clearance.y) + rise) - rise;
    if (float step = drop - std::exchange(appliedDrop, drop); step != 0)
        frame.SetAnchoredPosition(frame.AnchoredPosition() - Vector2(0, step));
}
