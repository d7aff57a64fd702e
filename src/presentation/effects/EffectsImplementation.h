#pragma once

// Answers the requests of Effects with the templates of the pool "particles".
class EffectsImplementation {
public:
    static void Init();
    // It goes back to the pool when its last particle can have gone.
    static void SpawnEffect(Vector3 position, std::string_view effectName);
};
