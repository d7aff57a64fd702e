/*
 * Finds the order kinds that can bring an item, by their reward lists and the rewards of their
 * premade orders.
 */
#include "quests/orders/TaskDatabase.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"

FIELDS(TaskDatabase)

std::vector<TaskData*> TaskDatabase::GetProducers(const ItemData* item) const {
    std::vector<TaskData*> producers;
    if (!item) return producers;
    auto rewardsIt = [&](const PremadeQuest& premade) {
        return std::ranges::count(premade.Rewards, item->id, &Item::Id) > 0;
    };
    // Both places are joined in one condition, so a kind that has the item in each is still listed
    // once.
    for (TaskData* kind : *this)
        if (ExList::Contains(kind->RewardList.GetItems(), item) || std::ranges::any_of(kind->PremadeQuests, rewardsIt))
            producers.push_back(kind);
    return producers;
}
