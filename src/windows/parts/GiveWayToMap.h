#pragma once

#include "engine/scene/Component.h"

class Player;

// Beside a window that leaves the world touchable, and so has no background to take a tap: it closes that window when
// the player taps or scrolls the map, or picks something up. A secondary window is left to the one that it stands
// beside, and the shop, for whose things he looks for room, stays while he scrolls. Both the shop and the window of a
// thing on the map give way to a new level's celebration too, once the player rests; later if he may be amid a sweep.
class GiveWayToMap : public Component {
    OBJECT(GiveWayToMap, Component)
public:
    void OnWake() override;

private:
    void OnScrollBegin();
    void OnMapClick(SceneObject* tapped, bool clicksAllowed);
    void OnLevelUp(Player&, int) {
        if (IsActiveAndEnabled()) StartRoutine(celebration, CloseOnceUntouched());
    }
    Routine CloseOnceUntouched();
    Routine Untouched(float seconds) const;
    bool HasSomethingToDrag() const;
    void CloseWindow();

    bool staysWhileScrolling = false;
    RoutineHandle celebration;
};
