#include "ui/windows/WindowBody.h"

#include "engine/object/Fields.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"

FIELDS(WindowBody, portraitSize, clearance, pop, slide)

void WindowBody::OnWake() {
    landscapeSize = GetFrame().Size();
    Screen::OnResized.Add<&WindowBody::FollowScreen>(this);
    FollowScreen();
}

void WindowBody::FollowScreen() {
    if (portraitSize) GetFrame().SetSize(Screen::IsPortrait() ? *portraitSize : landscapeSize);
    Place();
}

void WindowBody::Place() {
    // A template has no screen to fit.
    if (!GetObject().IsActiveInScene() && landscapeSize == Vector2()) return;
    Frame& frame = GetFrame();
    Vector2 room = Vector2(Screen::Size()) / Canvas::ScaleFactor();
    float fit = 1;
    for (Axis axis : BothAxes)
        if (!frame.GetAnchors().Stretches(axis))
            fit = std::min(fit, room[axis] / (frame.Size() + 2.f * clearance)[axis]);
    GetObject().SetLocalScale({fit * pop, fit * pop, 1});

    // By the difference, since a window may be moved by its own code too.
    float drop = slide * fit * (frame.Size().y + 2 * clearance.y);
    if (float step = drop - std::exchange(appliedDrop, drop); step != 0)
        frame.SetAnchoredPosition(frame.AnchoredPosition() - Vector2(0, step));
}
