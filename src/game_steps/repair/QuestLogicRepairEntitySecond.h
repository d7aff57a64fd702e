/*
 * Declares a repair objective that settles on one entity of its kind but accepts the repair of
 * another.
 */
#pragma once

#include "game_steps/repair/QuestLogicRepair.h"

class ComponentRepairableData;

// Repair any one entity of a kind that has ComponentRepairable.
class QuestLogicRepairEntitySecond : public QuestLogicRepair {
    OBJECT(QuestLogicRepairEntitySecond, QuestLogicRepair)
public:
    static constexpr std::string_view Name = "Quests/RepairEntityComponent";

    ComponentRepairableData* ExistingTarget() const;

protected:
    void OnObjectiveStart() override;

    // Replaces the base's choice of the first entity by the one furthest along in its repair.
    EntityBase* FindTarget() const override;
    bool Fits(const EntityData& kind) const override;
    bool Fits(const EntityBase& entity) const override;
    bool IsTargetRepaired() const override;

private:
    void OnRepaired(EntityBase& entity);
};
