#pragma once

#include "presentation/appearance/PopOnEnable.h"

// Pops in, and then hops for as long as it is shown. Who overrides a hook calls the one here too.
class AnimJumping : public PopOnEnable {
    OBJECT(AnimJumping, PopOnEnable)
public:
    float JumpHeight = 0.8f;
    bool JumpInLocalSpace = true;

    // For the caller to start. Without a base scale it is the object's own; stopped in the air, it puts the object
    // down.
    static Routine JumpAnimation(Ref<SceneObject> object, Vector3 jumpOffset, bool isLooped,
                                 std::optional<Vector3> baseScale = {});
    static Routine JumpAnimation(Ref<SceneObject> object, float height, bool isLooped,
                                 std::optional<Vector3> baseScale = {});

    void OnWake() override { baseScale = Target().LocalScale(); }
    void OnEnable() override;

protected:
    Vector3 baseScale{1};

private:
    RoutineHandle jumping;
};
