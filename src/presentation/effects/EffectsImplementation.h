#pragma once

#include "engine/scene/Spawned.h"

// Answers the requests of Effects with the templates of the pool "particles".
class EffectsImplementation {
public:
    static void Init();
    // It goes back to the pool after that time, or else when its last particle can have gone. None for an unknown name.
    static Spawned<> SpawnEffect(Vector3 position, std::string_view effectName, std::optional<float> seconds = {});
};
