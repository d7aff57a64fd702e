#include "camera/UprightZoom.h"

#include "camera/ZoomingCamera.h"
#include "engine/object/Fields.h"
#include "engine/system/Screen.h"

FIELDS(UprightZoom, normalLevel)

void UprightZoom::OnWake() {
    wideLevel = GetComponent<ZoomingCamera>()->GetZoomValue(ZoomingCamera::ZoomLevel::Normal);
    Screen::OnResized.Add<&UprightZoom::FollowScreen>(this);
    FollowScreen();
}

// A window that was open during the turn comes back to the level that was normal before.
void UprightZoom::OnFrame() {
    ZoomingCamera& camera = *GetComponent<ZoomingCamera>();
    if (camera.ZoomTarget() == (Screen::IsPortrait() ? wideLevel : normalLevel))
        camera.Zoom(ZoomingCamera::ZoomLevel::Normal);
}

// Who looks from another level has chosen that himself, and keeps it.
void UprightZoom::FollowScreen() {
    constexpr auto normal = ZoomingCamera::ZoomLevel::Normal;
    ZoomingCamera& camera = *GetComponent<ZoomingCamera>();
    const float level = Screen::IsPortrait() ? normalLevel : wideLevel, before = camera.GetZoomValue(normal);
    if (level == before) return;
    const bool isThere = camera.ZoomTarget() == before;
    camera.SetZoomValue(normal, level);
    if (isThere && !camera.IsOpening()) camera.Zoom(level, true);
}
