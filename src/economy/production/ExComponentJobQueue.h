#pragma once

class EntityBase;
class EntityData;
class ItemCraftData;
class ItemData;

// For callers that hold a kind or an entity and don't know whether it has a queue. Who makes what, across all kinds,
// is asked of ComponentJobQueue::Instance().
namespace ExComponentJobQueue {

// The first recipe that makes the item; none when anything is missing.
const ItemCraftData* GetRecipe(const EntityData* kind, const ItemData* item);
// The entity's own, with its upgrades.
ItemCraftData* GetRecipe(const EntityBase* entity, const ItemData* item);

}
