/*
 * Counts the current player's entities of the wanted kind at the start and completes at once if
 * there are enough. Otherwise it listens, and a single creation, finished building or, with
 * IncludePlaced, confirmed placing completes it without a second count.
 */
#include "game_steps/watching/TutorialConditionEntityGot.h"

#include "engine/object/Fields.h"
#include "entities/construction/EntityBuilder.h"
#include "state/entities/PlayerEntities.h"

FIELDS(TutorialConditionEntityGot, Entity, Count, IncludeNotComplete, IncludePlaced)
CONSTANTS(TutorialConditionEntityGot, Name)

void TutorialConditionEntityGot::Begin() {
    auto owned = PlayerEntities::Current()->GetEntities(Entity.Get());
    // With Count 3, two finished ones and a site give 2, so it waits; with IncludeNotComplete they
    // give 3 and it completes.
    if (std::ranges::count_if(owned, [&](EntityBase* entity) {
            return IncludeNotComplete || !dynamic_cast<EntityBuilder*>(entity);
        }) >= Count)
        return Complete();
    Listen<&Self::OnEntityCreate>(EntityBase::OnEntityCreate);
    Listen<&Self::OnBuilt>(EntityBuilder::OnGlobalBuilt);
    if (IncludePlaced) Listen<&Self::OnPlaced>(EntityBuilder::OnGlobalConfirm);
}

// A quest's steps also hear of the farms that the player visits.
bool TutorialConditionEntityGot::IsAwaited(const EntityBase& entity) const {
    return &entity.GetEntityData() == Entity && Player::IsCurrent(entity.GetPlayer());
}

void TutorialConditionEntityGot::OnEntityCreate(EntityBase& entity) {
    if (IsAwaited(entity)) Complete();
}

void TutorialConditionEntityGot::OnBuilt(EntityBase& entity, bool built) {
    if (built && IsAwaited(entity)) Complete();
}

void TutorialConditionEntityGot::OnPlaced(EntityBuilder& site, bool confirmed) {
    // The kind comes from the site's Entity() here, whereas IsAwaited compares the entity's own
    // data.
    if (confirmed && site.Entity() == Entity && Player::IsCurrent(site.GetPlayer())) Complete();
}
