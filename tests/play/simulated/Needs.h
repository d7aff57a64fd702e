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
    enum class Purpose { Store, Order, Quest };
    // With what it is made of.
    void Want(const Item& item, Purpose purpose = Purpose::Store);
    // He has begun to make it.
    void Expect(const Item& item) { coming[item.Id()] += item.Count(); }

    double Wanted(int itemId) const;
    // Less what he has, and what is being made.
    double Lacking(int itemId) const;
    // Of what a quest asks for, and of what that is made of.
    double LackingForQuests(int itemId) const;
    // No order lacks it then.
    bool CanSpare(const ItemList& goods) const { return IsLeft(ordered, goods); }
    bool CanSpareFromQuests(const ItemList& goods) const { return IsLeft(promised, goods); }
    bool MayFill(const QuestInfo& order) const;
    // Without one of these he can't make what a quest asks for.
    const std::vector<EntityData*>& MissingMakers() const { return missingMakers; }

private:
    using Counts = std::map<int, double>;

    void WantFor(const QuestLogic& task);
    static bool IsLeft(const Counts& reserved, const ItemList& goods);

    Counts wanted, ordered, promised, coming;
    std::vector<EntityData*> missingMakers;
};

}
