/*
 * Turns three events of the camera and the map into one request to close the window on the same
 * object. CloseWindow needs a WindowBase there, and leaves alone a window that isn't open, closes
 * only by hand or is secondary.
 */
#include "windows/parts/GiveWayToMap.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "ui/windows/WindowBase.h"
#include "world/map/Map.h"

FIELDS(GiveWayToMap, staysWhileScrolling)

void GiveWayToMap::OnWake() {
    GameCamera::OnScrollBegin.Add<&GiveWayToMap::OnScrollBegin>(this);
    Map::OnDragStart.Add<&GiveWayToMap::CloseWindow>(this);
    Map::OnBeforeClick.Add<&GiveWayToMap::OnMapClick>(this);
}

// A drag that can't move the map needs no room either.
void GiveWayToMap::OnScrollBegin() {
    if (!staysWhileScrolling && !GameCamera::IsRestricted(GameCamera::Restrictions::Move)) CloseWindow();
}

void GiveWayToMap::OnMapClick(SceneObject*, bool clicksAllowed) {
    if (clicksAllowed) CloseWindow();
}

void GiveWayToMap::CloseWindow() {
    WindowBase& window = *GetComponent<WindowBase>();
    if (window.IsOpened() && !window.Has(WindowSettings::ManualCloseOnly | WindowSettings::Secondary)) window.Close();
}
