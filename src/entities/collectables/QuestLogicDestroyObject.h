#pragma once

#include "entities/collectables/ClearingObjective.h"

class EntityData;

// Asks for all entities of its kinds that the player has. A kind that is listed twice counts twice.
struct QuestLogicDestroyObject_Objective : ClearingObjective {
    RECORD(QuestLogicDestroyObject_Objective, ClearingObjective)

    std::vector<Ref<EntityData>> targets;
    int TargetsCount = 0;

    void OnGenerate() override;
    // The first that the player has an entity of, or none.
    EntityData* FirstPresentKind() const;

private:
    int Target() const override { return TargetsCount; }
    void SetTarget(int value) override { TargetsCount = value; }
    int WorthOf(const EntityBase& entity) const override;
};

// However they go: cleared, morphed, or by a script. Without any the quest is dropped.
class QuestLogicDestroyObject : public QuestLogicOf<QuestLogicDestroyObject_Objective> {
    OBJECT(QuestLogicDestroyObject, QuestLogicOf<QuestLogicDestroyObject_Objective>)
public:
    static constexpr std::string_view Name = "Quests/DestroyObject";

    std::string local = "QuestDestroyObject";  // the key of its line, and with "_hint" of its hint
    ItemList RewardPerClick;

    bool ShouldAbandon() override { return Obj() && Obj()->TargetsCount < 1; }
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
    void OnEntityDestroy(EntityBase& entity, bool isClearing);
    void StopCounting();
};
