#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {
class SpriteRenderer;
}

// The shadows of a vehicle that rises: they stay on the ground, and fade with its height.
class GroundShadows {
public:
    // Where they lie now is the ground.
    void Remember(std::span<const Ref<SpriteRenderer>> shadows);
    void Follow(float height, bool shrinking);

private:
    struct Shadow {
        Ref<SpriteRenderer> renderer;
        Ref<SceneObject> shadowTran;
        float shadowGroundY;
        Vector3 shadowScale;
    };
    std::vector<Shadow> known;
};
