#pragma once

#include "engine/object/Enum.h"
#include "engine/scene/Component.h"

// The little move with which one icon of an item table draws the eye.
class TableMotion {
public:
    enum class AnimationType { None, Shaking, Jumping, Pulsing };

    void Begin(AnimationType type, SceneObject& icon);
    // One frame of it; false when it is over, and the icon stands as before.
    bool Step(float seconds);
    // Puts the icon back.
    void End();
    bool Moves(const SceneObject& icon) const { return moved == &icon; }

private:
    AnimationType type = AnimationType::None;
    Ref<SceneObject> moved;
    Vector3 position, scale;
    float progress = 0;
    std::array<Vector3, 5> shakeKeys;
};
ENUM(TableMotion::AnimationType, None, Shaking, Jumping, Pulsing)
