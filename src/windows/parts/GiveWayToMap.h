#pragma once

#include "engine/scene/Component.h"

// Beside a window that leaves the world touchable, and so has no background to take a tap: it closes that window when
// the player taps or scrolls the map, or picks something up. A secondary window is left to the one that it stands
// beside, and the shop, for whose things he looks for room, stays while he scrolls.
class GiveWayToMap : public Component {
    OBJECT(GiveWayToMap, Component)
public:
    void OnWake() override;

private:
    void OnScrollBegin();
    void OnMapClick(SceneObject* tapped, bool clicksAllowed);
    void CloseWindow();

    bool staysWhileScrolling = false;
};
