#pragma once

#include "quests/steps/TutorialStage.h"
#include "state/conditions/ExQueueConditions.h"

// Waits for a calm moment: by default, until no window is open.
class TutorialConditionNoWindows : public TutorialCondition {
    OBJECT(TutorialConditionNoWindows, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/NoWindowsOpened";

    // What may go on in a calm moment.
    bool IgnoreDrag = true;  // also a finger that is down
    bool IgnoreRestrictions = true, IgnoreWindows = false;
    bool IgnoreShow = true;     // the player is looking at what he asked for, or at what he has gained
    bool IgnoreLessons = true;  // others than its own, past their conditions

protected:
    void Begin() override;

private:
    void CheckInQueue();
    void Check();
    bool IsLookedAway();

    QueueConditions mergedCondition{};
};
