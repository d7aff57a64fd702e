#pragma once

#include "entities/producers/EntityProducer.h"

// A field. No seed can be lost for good: one that the player has run out of is planted for free, as all are with the
// booster. Where no player is given, it is the local one.
class EntityFarm : public EntityProducer {
    OBJECT(EntityFarm, EntityProducer)
public:
    static bool IsSeed(const ItemData* item);
    // It makes a seed out of that same seed.
    static bool IsSeedCraft(const ItemCraftData* recipe);

    // The player has none of that seed, neither in store nor on a field. Never true with the booster.
    static bool IsAllSpent(const ItemData* item, const Player* player = nullptr);
    static bool IsAllSpent(int itemId, const Player* player = nullptr);
    static bool IsAllSpent(const Item& item, const Player* player = nullptr) { return IsAllSpent(item.Data(), player); }
    // Planting these leaves none in store, and no field has any.
    static bool IsLastSeed(const Item& seeds, const Player* player = nullptr);

    bool CanStart(const ItemCraftData* recipe) const override;
    int JobSeconds(const ItemCraftData& recipe) const override;
    bool RemoveComponents(const ItemCraftData& recipe) override;

private:
    bool IsFree(const ItemCraftData* recipe) const;
};
