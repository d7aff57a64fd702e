#pragma once

#include "camera/ExShow.h"
#include "quests/lines/QuestLogic.h"
#include "state/entities/FoundEntities.h"
#include "state/items/Item.h"

class EntityBase;

// What several kinds of objectives share.
namespace ObjectiveParts {

// Far above what play can make: a profile is outside input.
inline constexpr int MostProgress = 1'000'000'000;

// Leads the player to the one nearest to the middle of the screen; false when there is none.
template <class T> bool PointAt(QuestLogic& objective, const FoundEntities<T>& entities) {
    if (entities.empty()) return false;
    ExShow::ShowObject(objective.OwnerActions(), InputRestrictions::Getters(entities.begin(), entities.end()));
    return true;
}

bool IsLocal(const EntityBase& entity);
// The name may have a text of its own, as in "Milk your cows". Others go into the key's, as in "Collect: honey".
std::string KeyFor(std::string_view key, std::string_view name);
// Who makes the item, else what it is; empty when nothing tells.
std::string HintOf(const ItemData* item);
// New stacks, each with its count for every unit of the size, rounded up.
ItemList Scaled(const ItemList& perUnit, double size);

}
