#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
}

// Shows how the unit beside it moves. Its picture, unmirrored, looks to the left.
class UnitAppearance : public Component {
    OBJECT(UnitAppearance, Component)
public:
    void OnMove(Vector3 destination);
    void OnStop();
    Animator* GetAnimator() const;

private:
    void TurnToward(Vector3 position);

    Ref<Animator> animator;        // with the states "Move" and "Idle"
    Ref<SceneObject> ScalingNode;  // what is mirrored
};
