/*
 * Searches the entity targets for one that has taken the upgrade, at the start and again after
 * each upgrade event.
 */
#include "game_steps/progress/TutorialConditionUpgradeLevel.h"

#include "economy/upgrades/ComponentUpgradesData.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialConditionUpgradeLevel, level)
CONSTANTS(TutorialConditionUpgradeLevel, Name)

bool TutorialConditionUpgradeLevel::IsTaken() {
    return std::ranges::any_of(Targets(), [&](const EntityBase* target) {
        auto* upgrades = target ? target->GetData<ComponentUpgradesData>() : nullptr;
        // level counts from 1 and the data from 0: level 1 asks for upgrade 0.
        return upgrades && upgrades->IsUpgradeTaken(level - 1);
    });
}

void TutorialConditionUpgradeLevel::Begin() {
    if (IsTaken()) Complete();
    else Listen<&Self::OnUpgradeRecieved>(ComponentUpgradesData::OnUpgradeRecieved);
}

// The event doesn't say whose upgrade it was, so all the targets are asked again.
void TutorialConditionUpgradeLevel::OnUpgradeRecieved() {
    if (IsTaken()) Complete();
}
