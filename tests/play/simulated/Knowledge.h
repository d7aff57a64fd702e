#pragma once

#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"

class ComponentJobQueueData;
class QuestLogic;

// What the simulated player sees of the farm that is loaded.
namespace Simulated {

constexpr double Minute = 60, Hour = 3600;

inline PlayerItems& Items() { return *PlayerItems::Current(); }
inline PlayerEntities& Farm() { return *PlayerEntities::Current(); }
int Level();
double Coins();

// A copy: what he does changes the farm.
template <class T> std::vector<Ref<T>> All() {
    std::vector<Ref<T>> found;
    for (T* each : Farm().GetEntities<T>()) found.push_back(each);
    return found;
}
// All queues that make goods.
std::vector<ComponentJobQueueData*> Queues();
// Of the quests that run.
std::vector<Ref<QuestLogic>> OpenTasks();

bool NeedsRepair(const EntityBase& entity);
// A quest counts what it makes.
bool IsAskedToWork(const EntityBase& building);
std::string CategoryOf(const EntityData& kind);
// Of what is only to be looked at, he has one of each kind. Roads are laid elsewhere.
bool HasEnough(const EntityData& kind);

}
