#pragma once

#include "entities/collectables/QuestLogicClearing.h"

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
class QuestLogicClearGarbage : public QuestLogicClearing<QuestLogicClearGarbage_Objective> {
    OBJECT(QuestLogicClearGarbage, QuestLogicClearing<QuestLogicClearGarbage_Objective>)
public:
    static constexpr std::string_view Name = "Quests/ClearGarbage";

    bool ShouldAbandon() override { return Obj() && Obj()->GarbageCount < Obj()->MinAmount; }
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;

private:
    void OnRemoved(EntityGarbage& garbage);
    void StartCounting() override;
    void StopCounting() override;
};
