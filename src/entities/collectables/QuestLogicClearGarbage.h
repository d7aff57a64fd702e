#pragma once

#include "entities/collectables/ClearingObjective.h"

class EntityGarbage;

// Asks for MinAmount, and for the share Koef of whatever more garbage the player can reach.
struct QuestLogicClearGarbage_Objective : ClearingObjective {
    RECORD(QuestLogicClearGarbage_Objective, ClearingObjective)

    float Koef = 0;
    int MinAmount = 3, MaxAmount = 100;
    int GarbageCount = 0;

    void OnGenerate() override;

private:
    int Target() const override { return GarbageCount; }
    void SetTarget(int value) override { GarbageCount = value; }
    int WorthOf(const EntityBase& entity) const override;
};

// Any garbage counts. With less than MinAmount in reach the quest is dropped.
class QuestLogicClearGarbage : public QuestLogicOf<QuestLogicClearGarbage_Objective> {
    OBJECT(QuestLogicClearGarbage, QuestLogicOf<QuestLogicClearGarbage_Objective>)
public:
    static constexpr std::string_view Name = "Quests/ClearGarbage";

    ItemList RewardPerClick;

    bool ShouldAbandon() override { return Obj() && Obj()->GarbageCount < Obj()->MinAmount; }
    int GetCost() const override { return Obj() ? Obj()->Cost() : 0; }
    ItemList GetBonusReward() override { return Obj() ? Obj()->Bonus(RewardPerClick) : ItemList(); }
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;

protected:
    void OnQuestBegin() override;
    void OnQuestEnd() override { StopCounting(); }
    void OnObjectiveStart() override;
    void OnEnd() override;

private:
    void OnRemoved(EntityGarbage& garbage);
    void StopCounting();
};
