#pragma once

#include "quests/lines/QuestLogicOf.h"

class EntityBase;

// A tier that asks for a number of things to be removed from the map. Its kind says how many, and which.
struct ClearingObjective : Objective {
    RECORD(ClearingObjective, Objective)

    int Progress = 0;

    bool IsReached() const { return Progress >= Target(); }
    int Cost() const { return 2 * Target(); }
    // New stacks: of each kind its count for every point of the cost, rounded up.
    ItemList Bonus(const ItemList& perClick) const;
    // Whether the removal is progress. Only the local player's entities are.
    bool Count(const EntityBase& removed);

    JsonObject Serialize() const override;
    void Deserialize(const JsonObject& json) override;

protected:
    virtual int Target() const { return 0; }
    virtual void SetTarget(int /*value*/) {}
    // The progress that its removal is worth.
    virtual int WorthOf(const EntityBase& /*entity*/) const { return 0; }
};
