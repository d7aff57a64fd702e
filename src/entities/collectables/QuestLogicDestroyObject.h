#pragma once

#include "entities/collectables/QuestLogicClearing.h"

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
class QuestLogicDestroyObject : public QuestLogicClearing<QuestLogicDestroyObject_Objective> {
    OBJECT(QuestLogicDestroyObject, QuestLogicClearing<QuestLogicDestroyObject_Objective>)
public:
    static constexpr std::string_view Name = "Quests/DestroyObject";

    std::string local = "QuestDestroyObject";  // the key of its line, and with "_hint" of its hint

    bool ShouldAbandon() override { return Obj() && Obj()->TargetsCount < 1; }
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;

private:
    void OnEntityDestroy(EntityBase& entity, bool isClearing);
    void StartCounting() override;
    void StopCounting() override;
};
