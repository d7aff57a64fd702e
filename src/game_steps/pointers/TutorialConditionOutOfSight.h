#pragma once

#include "quests/steps/TutorialStage.h"

// Waits until what the script's pointer shows on the map has been off the screen for a while: the player has stopped
// the flight there, or has scrolled on.
class TutorialConditionOutOfSight : public TutorialCondition {
    OBJECT(TutorialConditionOutOfSight, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/OutOfSight";

    float Seconds = 4;

protected:
    void Begin() override;
    void StageUpdate() override;

private:
    bool IsOutOfSight();

    float unseen = 0;
};
