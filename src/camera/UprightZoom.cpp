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

void UprightZoom::FollowScreen() {
    GetComponent<ZoomingCamera>()->SetZoomValue(ZoomingCamera::ZoomLevel::Normal,
                                                Screen::IsPortrait() ? normalLevel : wideLevel);
}

// Who looks from another level has chosen that himself, and keeps it. A window that was open during the turn comes back
// to the level that was normal before, so this can't be left to the turn.
void UprightZoom::OnFrame() {
    ZoomingCamera& camera = *GetComponent<ZoomingCamera>();
    const float former = Screen::IsPortrait() ? wideLevel : normalLevel;
    if (camera.ZoomTarget() == former) camera.Zoom(ZoomingCamera::ZoomLevel::Normal, camera.GetZoom() == former);
}
