#pragma once

#include "quests/steps/TutorialStage.h"

// Waits until one of the entity targets has a certain upgrade.
class TutorialConditionUpgradeLevel : public TutorialCondition {
    OBJECT(TutorialConditionUpgradeLevel, TutorialCondition)
public:
    static constexpr std::string_view Name = "Entities/Upgrades/GotUpgradeLevel";

    int level = 1;  // its number, from 1 on

protected:
    void Begin() override;

private:
    bool IsTaken();
    void OnUpgradeRecieved();
};
