/*
 * Makes the copy on enabling, at once or after SpawnDelay, and hands a pooled one back on
 * disabling. A copy that isn't pooled is kept, so the next enabling finds it and spawns nothing.
 */
#include "presentation/effects/PrefabSpawner.h"

#include "engine/object/Fields.h"
#include "engine/scene/Pool.h"
#include "engine/system/Log.h"
#include "presentation/appearance/PopOnEnable.h"

FIELDS(PrefabSpawner, Prefab, Position, KeepPrefabRotation, DespawnOnDisable, SpawnDelay, PopAnimation)

static constexpr std::string_view PoolName = "PrefabSpawner";

void PrefabSpawner::Spawn() {
    if (instance) return;
    if (!Prefab) return Log::Error("The spawner has no template", this);
    instance = MakeCopy();
    if (!instance) return;
    instance->SetLocalPosition(Position);
    // Whatever scale the template has, the copy starts at 1, and this comes before the pop
    // animation.
    instance->SetLocalScale(Vector3(1));
    instance->SetActive(true);
    if (PopAnimation) PopOnEnable::DoScaling(instance);
}

// It is turned before it wakes, so that a billboard has the last word.
SceneObject* PrefabSpawner::MakeCopy() {
    SceneObject& parent = GetObject();
    Quaternion rotation = KeepPrefabRotation ? Prefab->LocalRotation() : Quaternion();
    // The pool is given a world place and rotation, so the parent's rotation is multiplied in; the
    // plain copy below takes a local one.
    if (DespawnOnDisable)
        return Pool::Get(PoolName).Spawn(*Prefab, parent.ToWorld(Position), parent.Rotation() * rotation, &parent);
    SceneObject& copy = InstantiateInactive(*Prefab, &parent);
    copy.SetLocalRotation(rotation);
    return &copy;
}

void PrefabSpawner::OnEnable() {
    if (SpawnDelay > 0) CallTimeout([this] { Spawn(); }, SpawnDelay);
    else Spawn();
}

void PrefabSpawner::OnDisable() {
    StopAllRoutines();
    if (Pool* pool = DespawnOnDisable ? Pool::Find(PoolName) : nullptr) pool->Despawn(instance);
}
