#pragma once

#include "engine/scene/Component.h"

class BubbleGroup;

// Beside a bubble group, or on whatever else hangs over a thing: brings it out from under the display's buttons, where
// a tap on it would be theirs, but not away from the thing. Where there is no such place, it stays behind the camera.
// Its parent is the anchor, whose own parent is the thing. Nothing stirs while the map moves.
class BubbleClearance : public Component {
    OBJECT(BubbleClearance, Component)
public:
    // For who moves the group or its bubbles by other rules.
    static void Release(const BubbleGroup& group);

    void OnDisable() override;
    void OnLateFrame() override;

private:
    void GoHome();

    // From the anchor, in the plane that the camera faces: where it is to be, and where it is on its way there.
    std::optional<Vector2> wanted;
    Vector2 shift;
    bool isSeen = false;
};
