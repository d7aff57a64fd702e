#pragma once

#include "economy/production/EntityProduction.h"

class ItemCraftData;

// A product that waits in a production queue. A reference to it is null once it has been claimed or discarded.
class EntityDrop : public EntityProduction {
public:
    EntityDrop() = default;
    EntityDrop(const ItemData* kind, double count);
    explicit EntityDrop(const ItemCraftData& recipe);
    explicit EntityDrop(const EntityProduction& other) : EntityDrop(other, other.Count) {}
    EntityDrop(const EntityProduction& other, double count) : EntityProduction(other.ID(), count) {}
    explicit EntityDrop(const JsonObject& json) { EntityProduction::Deserialize(json); }
};

using EntityDrops = std::vector<Ref<EntityDrop>>;
