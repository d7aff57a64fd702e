/*
 * Fills up the player's entities of a kind to Count, or makes Count copies of a template. With
 * SetTarget the old targets are cleared first, the spawned ones are added as they come, and the
 * camera's restrictions are updated last. Copies are recorded twice: by run, for removal with the
 * others, and in the step itself, for removal when it begins again.
 */
#include "game_steps/entities/TutorialActionSpawn.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "game_steps/entities/PlaceView.h"
#include "state/entities/PlayerEntities.h"

FIELDS(TutorialActionSpawn, SpawnType, SetTarget, Entity, Object, Count, Position, ForcePosition, SetState, State)
CONSTANTS(TutorialActionSpawn, Name)

void TutorialActionSpawn::Begin() {
    if (SetTarget) {
        Targets().clear();
        UITargets().clear();
    }
    if (SpawnType == Option::Entity) SpawnEntities();
    else if (SpawnType == Option::SceneObject) SpawnObjects();
    if (SetTarget) GameCamera::UpdateRestrictions(TargetsKey());
    Complete();
}

void TutorialActionSpawn::SpawnEntities() {
    PlayerEntities* entities = PlayerEntities::Current();
    if (!Entity || !entities) return;
    const auto found = entities->GetEntities(Entity.Get());
    // Copied before anything is created, so that the second loop meets only the entities that were
    // there before.
    const TargetList existing(found.begin(), found.end());
    // With Count 3 and one existing, two are made. With five existing none is made, and none is
    // removed either.
    for (size_t count = existing.size(); count < Count; ++count) {
        Ref<EntityBase> entity = EntityBase::Create(Entity, Position, 0, entities);
        if (!entity) continue;
        if (SetTarget) Targets().push_back(entity);
        if (SetState) entity->StateChange(State);
        // The change of state may have destroyed the entity, so it is tested again.
        if (entity) entity->ViewObjectCreate();
        if (entity && ForcePosition) PlaceView(*entity, Position);
    }
    for (EntityBase* entity : existing) {
        if (!entity) continue;
        PlaceView(*entity, Position);
        entity->ViewObjectCreate();
        if (SetTarget) Targets().push_back(entity);
        if (SetState) entity->StateChange(State);
        // Creating the view or changing the state may have moved it since the first placing.
        if (ForcePosition) PlaceView(*entity, Position);
    }
}

void TutorialActionSpawn::SpawnObjects() {
    TutorialBase* root = Root();
    // Without a root there is no run to file the copies under, and so none are made.
    if (!Object || !root) return;
    // A script that goes back to this step would else pile them up.
    for (SceneObject* earlier : std::exchange(own, {})) Engine::Destroy(earlier);
    for (int i = 0; i < Count; ++i) {
        SceneObject& copy = Instantiate(*Object, Position);
        spawned[*root].push_back(&copy);
        own.push_back(&copy);
        if (SetTarget) UITargets().push_back(&copy);
    }
}

void TutorialActionSpawn::DestroySpawned(TutorialBase&, UITargetList& objects) {
    for (SceneObject* object : objects) Engine::Destroy(object);
}
