#pragma once

#include "quests/steps/PerRun.h"
#include "quests/steps/TutorialStage.h"
#include "state/entities/EntityState.h"

class EntityData;

// Sees to it that the player has so many entities of a kind, and puts them all in one place; or puts copies of a
// template into the scene, for the rest of the run.
class TutorialActionSpawn : public TutorialAction {
    OBJECT(TutorialActionSpawn, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/Spawn";

    enum class Option { Entity, SceneObject };

    Option SpawnType = Option::Entity;
    bool SetTarget = false;  // they replace the targets
    Ref<EntityData> Entity;
    Ref<Engine::SceneObject> Object;
    uint8_t Count = 1;
    Vector3 Position;
    bool ForcePosition = false;  // also where the view, as it appears, would choose another place
    bool SetState = false;
    EntityState State = EntityState::NONE;

protected:
    void Begin() override;

private:
    void SpawnEntities();
    void SpawnObjects();
    static void DestroySpawned(TutorialBase& root, UITargetList& objects);

    static inline PerRun<UITargetList> spawned{&DestroySpawned};

    UITargetList own;
};
ENUM(TutorialActionSpawn::Option, Entity, SceneObject)
