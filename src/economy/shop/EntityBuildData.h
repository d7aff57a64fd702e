#pragma once

#include "engine/object/Type.h"
#include "state/items/Item.h"

class EntityData;

// A build pack: the terms on which one more entity of a kind is bought, from a player level on and up to a count.
class EntityBuildData : public Object {
    OBJECT(EntityBuildData, Object)
public:
    int maxSelfCount = -1;       // how many the player may own; negative for no limit
    ::Item Item = ::Item(0, 1);  // the price
    ItemList FinalizePrice;      // paid to finish the construction
    int time = 0;                // of the construction, in seconds
    ItemList Rewards;
    int level = 1;
    int PopulationRequired = 0;
    // So many of that kind must stand on the map.
    Ref<EntityData> Parent;
    int minParentCount = 0;

    ItemData* ItemType() const { return Item.Data(); }
    double Price() const { return Item.Count(); }
    bool HasRoom(int count) const { return maxSelfCount < 0 || count < maxSelfCount; }

    std::string LogName() const override;
};
