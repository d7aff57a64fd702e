#pragma once

#include "game_steps/repair/QuestLogicRepair.h"

class IUnlockable;

// Repair or unlock a building whose behaviour is an IUnlockable. It is ready while the player can pay for that.
class QuestLogicRepairEntity : public QuestLogicRepair {
    OBJECT(QuestLogicRepairEntity, QuestLogicRepair)
public:
    static constexpr std::string_view Name = "Quests/RepairEntity";

    IUnlockable* ExistingTarget() const;

protected:
    void OnObjectiveStart() override;

    bool Fits(const EntityData& kind) const override;
    bool Fits(const EntityBase& entity) const override;
    bool IsTargetRepaired() const override;

private:
    void OnItemChanged(int itemId, double, SceneObject*);
    void RefreshReady();
    void OnRepaired();

    ItemList price;
};
