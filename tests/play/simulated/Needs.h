#pragma once

#include "state/items/Item.h"

class EntityData;
class QuestInfo;
class QuestLogic;

namespace Simulated {

// The items that the simulated player wants to have: for quests, orders, the next harvest, and what he saves for.
class Needs {
public:
    void Plan(const ItemList& savingFor);
    // With what it is made of.
    void Want(const Item& item, bool isForQuest = false);
    // He has begun to make it.
    void Expect(const Item& item) { coming[item.Id()] += item.Count(); }

    double Wanted(int itemId) const;
    // Less what he has, and what is being made.
    double Lacking(int itemId) const;
    // A quest asks for it.
    bool IsUrgent(int itemId) const { return urgent.contains(itemId); }
    // No order lacks it then.
    bool CanSpare(const ItemList& goods) const;
    bool MayFill(const QuestInfo& order) const;
    // Without one of these he can't make what a quest asks for.
    const std::vector<EntityData*>& MissingMakers() const { return missingMakers; }

private:
    void WantFor(const QuestLogic& task);

    std::map<int, double> wanted, ordered, coming;
    std::set<int> urgent;
    std::vector<EntityData*> missingMakers;
};

}
