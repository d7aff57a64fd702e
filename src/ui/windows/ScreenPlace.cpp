/*
 * Moves its object between two parents as the screen turns, keeping its local placement.
 */
#include "ui/windows/ScreenPlace.h"

#include "engine/object/Fields.h"
#include "engine/system/Screen.h"

FIELDS(ScreenPlace, wide, upright)

void ScreenPlace::OnWake() {
    Screen::OnResized.Add<&ScreenPlace::FollowScreen>(this);
    FollowScreen();
}

void ScreenPlace::FollowScreen() {
    SceneObject* place = Screen::IsPortrait() ? upright : wide;
    // An unset frame leaves the object where it is.
    if (place && GetObject().Parent() != place) GetObject().SetParent(place, Keep::Local);
}
