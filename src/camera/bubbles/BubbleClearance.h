#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Camera;
}
class BubbleGroup;

// Beside a group: moves it out from under the display and back onto the screen, as long as it stays with the thing that
// it belongs to.
class BubbleClearance : public Component {
    OBJECT(BubbleClearance, Component)
public:
    // For who moves the group or its bubbles by other rules.
    static void Release(const BubbleGroup& group);

    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    Vector2 WantedShift(const Camera& camera, float pixelsPerUnit) const;

    Ref<BubbleGroup> group;
    Vector2 shift{0};  // in pixels
    bool isNew = true;
};
