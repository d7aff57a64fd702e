#pragma once

#include "engine/scene/Spawned.h"

// Shows one copy of a template under itself once it is active.
class PrefabSpawner : public Component {
    OBJECT(PrefabSpawner, Component)
public:
    Ref<SceneObject> Prefab;
    Vector3 Position;
    bool KeepPrefabRotation = true;
    bool DespawnOnDisable = false;  // the copy is borrowed from a pool while the spawner is shown
    float SpawnDelay = 0;
    bool PopAnimation = false;

    SceneObject* Instance() const { return instance; }
    // Nothing while it has its copy.
    void Spawn();

    void OnEnable() override;
    void OnDisable() override;

private:
    SceneObject* MakeCopy();

    Spawned<> instance;
};
