#pragma once

#include "core/data/DatabaseCategory.h"
#include "engine/object/Event.h"

class EntityBase;
class EntityData;
class ItemData;

struct EntityCapacity {
    Ref<EntityData> Entity;
    // The new limit minus the former one; no limit counts as -1.
    int Count = 0;
};

// What a player level brings. The last one made tells the shop what is new; it is not saved.
class NewsReport {
public:
    // Whether that broken entity can be repaired from exactly that level on. One "yes" is enough.
    static inline Hook<bool(EntityBase&, int /*level*/)> OnRepairOpens;

    std::vector<Ref<EntityData>> NewEntities;
    std::vector<Ref<ItemData>> NewReceipes;  // the product of each new recipe, so one may come twice
    std::vector<EntityCapacity> IncreasedCapacity;
    std::vector<Ref<EntityBase>> Unlocked;

    // Empty until the first is made.
    static NewsReport& CurrentReport();
    // It takes the place of the current one.
    static NewsReport& CreateReport(int level);
    // New, or with a new limit.
    static bool IsNewEntity(const EntityData* kind);

    // The new kinds and the new limits: all, or those of one category.
    int ShopNewsCount() const { return int(NewEntities.size() + IncreasedCapacity.size()); }
    int ShopNewsCount(DatabaseCategory category) const;
    // The player has seen the entity kinds of that category.
    void RemoveFromNews(DatabaseCategory category);

private:
    void AddNewsOfKind(EntityData& kind, int level);
    void AddNewsOfFarm(int level);
};
