/*
 * Finds the entity to offer after the given one: it filters the player's other entities, then
 * chooses by the state of their queues. GetNextByCategory collects the candidates, and one of the
 * GetNext overloads makes the choice. Both overloads go through QueueIf, so an entity without a
 * queue is passed over whether a job is wanted or not.
 */
#include "economy/production/ComponentJobQueueDataHelper.h"

#include "economy/production/ComponentJobQueueData.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityYard.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"

namespace {

ComponentJobQueueData* QueueIf(const EntityBase& entity, bool gotJob) {
    auto* queue = entity.GetData<ComponentJobQueueData>();
    return queue && queue->GotJob() == gotJob ? queue : nullptr;
}

// Products without any tag are a group of their own.
bool MakesTheLike(const EntityBase& entity, ItemTags mask) {
    auto* queue = entity.GetData<ComponentJobQueueData>();
    return queue && std::ranges::any_of(queue->RecipeList, [&](const ItemCraftData* recipe) {
               // A kind that the item table lacks can't match. A mask of 0 needs its own test,
               // since ANDing with it gives 0 for each product; otherwise one shared bit is
               // enough, as 6 & 4 is 4.
               const ItemData* product = recipe->Item.Data();
               return product && (mask == 0 ? product->TagMask == 0 : (product->TagMask & mask) != 0);
           });
}

bool LiveApart(const EntityBase& one, const EntityBase& other) {
    auto *animal = dynamic_cast<const EntityAnimal*>(&one), *otherAnimal = dynamic_cast<const EntityAnimal*>(&other);
    // Both must be animals to be kept apart; an animal and a building pass.
    return animal && otherAnimal && animal->Yard() != otherAnimal->Yard();
}

}

EntityBase* ComponentJobQueueDataHelper::GetNextByCategory(const EntityBase& entity, bool mustHaveJob, int productId) {
    const PlayerEntities& all = *entity.Controller();
    if (dynamic_cast<const EntityBuilder*>(&entity)) {
        auto others = all.GetEntities<EntityBuilder>([&](EntityBase& site) { return &site != &entity; });
        return GetNext(others.ToVector(), mustHaveJob);
    }

    const ItemData* product = ItemDatabase::Instance()[productId];
    if (!product) return nullptr;
    auto candidates = all.GetEntities([&](EntityBase& other) {
        return &other != &entity && other.GetEntityData().Category() == entity.GetEntityData().Category() &&
               MakesTheLike(other, product->TagMask) && !LiveApart(entity, other);
    });
    return GetNext(candidates.ToVector(), mustHaveJob, productId);
}

EntityBase* ComponentJobQueueDataHelper::GetNext(const std::vector<EntityBuilder*>& sites, bool mustHaveJob) {
    for (EntityBuilder* site : sites)
        if (QueueIf(*site, mustHaveJob)) return site;
    return nullptr;
}

EntityBase* ComponentJobQueueDataHelper::GetNext(const std::vector<EntityBase*>& entities, bool mustHaveJob,
                                                 int productId) {
    std::map<int, EntityBase*> firstByProduct;
    for (EntityBase* entity : entities) {
        ComponentJobQueueData* queue = QueueIf(*entity, mustHaveJob);
        if (queue && !mustHaveJob) return entity;
        // emplace keeps the entity found first for a product, so the order of the list settles
        // ties.
        if (queue) firstByProduct.emplace(queue->GetCurrentJob()->ID(), entity);
    }
    if (firstByProduct.empty()) return nullptr;
    // With products 3, 5 and 9 in work, asking for 5 gives 5, asking for 6 gives 9, and asking for
    // 10 reaches the end and wraps round to 3.
    auto next = firstByProduct.lower_bound(productId);
    return (next != firstByProduct.end() ? next : firstByProduct.begin())->second;
}
