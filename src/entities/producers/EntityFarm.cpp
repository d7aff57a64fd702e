/*
 * Decides when planting costs nothing. The static checks combine the player's stock with a search
 * through the player's fields, and IsFree adds the booster and the recipe's form. CanStart and
 * RemoveComponents both ask IsFree, so a job that is allowed for lack of seeds is not charged for
 * them either.
 */
#include "entities/producers/EntityFarm.h"

#include "economy/boosters/DecorBonusAbility.h"
#include "economy/boosters/VIP.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"

FIELDS(EntityFarm)

namespace {

bool GotFreeSeeds() { return VIP::BoosterIsUnlocked(VIP::BoosterType::FreeSeeds); }

bool IsOnAField(int itemId, const Player* player) {
    auto isIt = [&](const EntityProduction* production) { return production && production->ID() == itemId; };
    return PlayerEntities::Get(player)->GetEntity<EntityFarm>([&](EntityFarm& field) {
        // A seed counts as being on a field while it is the current job and also afterwards, as a
        // product that still waits there.
        return field.Jobs() && (isIt(field.Jobs()->GetCurrentJob()) || std::ranges::any_of(field.GetDrop(), isIt));
    });
}

}

bool EntityFarm::IsSeed(const ItemData* item) { return item && item->GotTag("Seeds"); }

bool EntityFarm::IsSeedCraft(const ItemCraftData* recipe) {
    // Being a seed is not enough: the product must also be among the components, otherwise it
    // could be made without having any.
    return recipe && IsSeed(recipe->Item.Data()) && std::ranges::count(recipe->Components, recipe->Item) > 0;
}

bool EntityFarm::IsAllSpent(int itemId, const Player* player) {
    return IsAllSpent(ItemDatabase::Instance()[itemId], player);
}

bool EntityFarm::IsAllSpent(const ItemData* item, const Player* player) {
    // With the booster nothing needs replacing, so the answer is no before any stock is counted.
    if (GotFreeSeeds() || !IsSeed(item)) return false;
    if (!player) player = Player::Current();
    return PlayerItems::Get(player)->ItemCount(item->id) <= 0 && !IsOnAField(item->id, player);
}

bool EntityFarm::IsLastSeed(const Item& seeds, const Player* player) {
    if (!IsSeed(seeds.Data())) return false;
    if (!player) player = Player::Current();
    double held = PlayerItems::Get(player)->ItemCount(seeds.Id());
    // If planting takes 2, holding 2 makes them the last and holding 3 does not. Holding none is
    // no either; that is the case of IsAllSpent.
    return held > 0 && held <= seeds.Count() && !IsOnAField(seeds.Id(), player);
}

bool EntityFarm::IsFree(const ItemCraftData* recipe) const {
    // Asks for the field's own player, where the static checks would otherwise fall back on the
    // local one.
    return IsSeedCraft(recipe) && (GotFreeSeeds() || IsAllSpent(recipe->Item, GetPlayer()));
}

bool EntityFarm::CanStart(const ItemCraftData* recipe) const {
    return EntityProducer::CanStart(recipe) || IsFree(recipe);
}

int EntityFarm::JobSeconds(const ItemCraftData& recipe) const {
    return DecorBonusAbility::Shorten(recipe.Time, BoosterType::ReducePlantsTime);
}

bool EntityFarm::RemoveComponents(const ItemCraftData& recipe) {
    // A free recipe succeeds here without the base being called, so nothing is taken from the
    // store.
    return IsFree(&recipe) || EntityProducer::RemoveComponents(recipe);
}
