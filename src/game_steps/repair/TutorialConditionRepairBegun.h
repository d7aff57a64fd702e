#pragma once

#include "quests/steps/TutorialStage.h"

// Goes on if the first target is no ruin, or one on which the player has begun, whichever way of repairing it has. Else
// the script has to be led on by other means.
class TutorialConditionRepairBegun : public TutorialCondition {
    OBJECT(TutorialConditionRepairBegun, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/RepairBegun";

protected:
    void Begin() override;
};
