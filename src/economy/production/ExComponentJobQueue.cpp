/*
 * Looks up a recipe through an owner that may be null or have no queue, and gives null in either
 * case.
 */
#include "economy/production/ExComponentJobQueue.h"

#include "economy/production/ComponentJobQueueData.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"

// One template serves kinds and entities, as both offer GetData. The constness of the result is
// decided by the public functions.
static ItemCraftData* RecipeOf(const auto* owner, const ItemData* item) {
    auto* queue = owner ? owner->template GetData<ComponentJobQueueData>() : nullptr;
    return queue ? queue->GetRecipe(item) : nullptr;
}

const ItemCraftData* ExComponentJobQueue::GetRecipe(const EntityData* kind, const ItemData* item) {
    return RecipeOf(kind, item);
}

ItemCraftData* ExComponentJobQueue::GetRecipe(const EntityBase* entity, const ItemData* item) {
    return RecipeOf(entity, item);
}
