#include "camera/UprightZoom.h"

#include "engine/object/Fields.h"
#include "engine/system/Screen.h"

FIELDS(UprightZoom, normalLevel, nearLevel)

void UprightZoom::OnWake() {
    using enum ZoomingCamera::ZoomLevel;
    const auto& camera = *GetComponent<ZoomingCamera>();
    levels = {Level{Normal, camera.GetZoomValue(Normal), normalLevel},
              Level{NearClose, camera.GetZoomValue(NearClose), nearLevel}};
    Screen::OnResized.Add<&UprightZoom::FollowScreen>(this);
    FollowScreen();
}

void UprightZoom::FollowScreen() {
    for (const Level& level : levels)
        GetComponent<ZoomingCamera>()->SetZoomValue(level.which, Screen::IsPortrait() ? level.upright : level.wide);
}

// Who looks from another level has chosen that himself, and keeps it. A window that was open during the turn comes back
// to the level that was set before, so this can't be left to the turn.
void UprightZoom::OnFrame() {
    ZoomingCamera& camera = *GetComponent<ZoomingCamera>();
    for (const Level& level : levels) {
        const float former = Screen::IsPortrait() ? level.wide : level.upright;
        if (camera.ZoomTarget() == former) return camera.Zoom(level.which, camera.GetZoom() == former);
    }
}
