#pragma once

#include "game_steps/repair/QuestLogicRepair.h"
#include "state/entities/EntityID.h"

class ComponentRepairableData;

// Repair any one entity of a kind that has ComponentRepairable.
class QuestLogicRepairEntitySecond : public QuestLogicRepair {
    OBJECT(QuestLogicRepairEntitySecond, QuestLogicRepair)
public:
    static constexpr std::string_view Name = "Quests/RepairEntityComponent";

    ComponentRepairableData* ExistingTarget() const;

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void OnObjectiveStart() override;
    void OnEnd() override;

    EntityBase* FindTarget() const override;
    bool Fits(const EntityData& kind) const override;
    bool Fits(const EntityBase& entity) const override;
    bool IsTargetRepaired() const override;

private:
    void OnRepaired(EntityBase& entity);

    // The one that fulfilled it. A load plays the stage anew, and the first of the kind may still be broken.
    EntityID repairedID = 0;
};
