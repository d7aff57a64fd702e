#pragma once

#include "quests/steps/TutorialStage.h"

// Waits until the first target is no ruin any more, or one on which the player has begun, whichever way of repairing it
// has.
class TutorialConditionRepairBegun : public TutorialCondition {
    OBJECT(TutorialConditionRepairBegun, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/RepairBegun";

protected:
    void Begin() override { EnableUpdate(); }
    void StageUpdate() override;
};
