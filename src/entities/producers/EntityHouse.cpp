/*
 * Starts the first recipe by itself, once the player has loaded and again after a claim, and takes
 * the recipe's plain time.
 */
#include "entities/producers/EntityHouse.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"

FIELDS(EntityHouse)

int EntityHouse::JobSeconds(const ItemCraftData& recipe) const { return recipe.Time; }

void EntityHouse::PlayerOnLoaded() {
    EntityProducer::PlayerOnLoaded();
    if (!Jobs()) return;
    Jobs()->OnDropsClaimed.AddOnce<&EntityHouse::OnDropClaimed>(this);
    if (IsIdle()) StartJob();
}
