#pragma once

#include "game_steps/Comparison.h"
#include "quests/steps/TutorialStage.h"

// Goes on if the lists of targets are of a certain size. Else the script has to be led on by other means.
class TutorialConditionTargetNumber : public TutorialCondition {
    OBJECT(TutorialConditionTargetNumber, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/TargetCount";

    using Kind = Comparison;

    bool CountTargets = true, CountUITargets = false;
    Kind CheckType = Kind::Equal;
    int Value = 0;

protected:
    void Begin() override;
};
