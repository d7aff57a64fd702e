/*
 * Creates the entity when the bonus goes on: at once if the load is over and autoSpawn is set, or
 * from OnAfterLoaded while a load is running. CreateEntity places it and queues ShowEntity, which
 * moves the camera there. Switching off ends the listening and may destroy the entity.
 */
#include "economy/boosters/BonusEntity.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "state/conditions/ExQueueConditions.h"
#include "state/entities/PlayerEntities.h"
#include "world/map/Map.h"
#include "world/objects/VCRepositionEntities.h"

FIELDS(BonusEntity, entityData, position, destroyAfterDeactivation, autoSpawn)

void BonusEntity::OnActivate(const JsonObject&) {
    if (Player::Current()->LoadingPhase() < Player::LoadPhase::AfterLoad)
        Player::OnAfterLoaded.AddOnce<&BonusEntity::OnAfterLoaded>(this);
    else if (autoSpawn) CreateEntity();
}

void BonusEntity::OnAfterLoaded(Player& player, bool) {
    // Another player's load leaves the subscription in place for the current one.
    if (!Player::IsCurrent(&player)) return;
    Player::OnAfterLoaded.Remove<&BonusEntity::OnAfterLoaded>(this);
    CreateEntity();
}

void BonusEntity::OnDeactivate() {
    Player::OnAfterLoaded.Remove<&BonusEntity::OnAfterLoaded>(this);
    if (!destroyAfterDeactivation || !Player::Current()->Loaded()) return;
    if (EntityBase* entity = PlayerEntities::Current()->GetEntity(entityData.Get())) entity->Destroy();
}

void BonusEntity::CreateEntity() {
    PlayerEntities* farm = PlayerEntities::Current();
    // An entity of that kind may be there from an earlier activation; then nothing is created or
    // shown.
    if (farm->CountOf(entityData) > 0) return;
    EntityBase* entity = EntityBase::Create(entityData, position, 0, farm);
    if (!entity) return;
    // He may have built there. During a load the grid doesn't tell yet.
    if (Map::Instance() && !farm->IsLoading()) VCRepositionEntities::MoveToFreePlace(*entity);
    // The entity owns both the queue element and the action, so the camera doesn't go to one that
    // is gone.
    Delay::CallInQueue(entity, {entity, [entity] { ShowEntity(*entity); }},
                       ExQueueConditions::GetElements(QueueConditions::Windows));
}

void BonusEntity::ShowEntity(const EntityBase& entity) {
    GameCamera* camera = GameCamera::Instance();
    if (!camera || !entity.ViewObject()) return;
    camera->Show(entity.ViewObjectWorldPosition());
    camera->Zoom(GameCamera::ZoomLevel::Close);
}
