#pragma once

#include "quests/steps/TutorialStage.h"
#include "state/conditions/ExQueueConditions.h"

// Waits for a calm moment: by default, until no window is open.
class TutorialConditionNoWindows : public TutorialCondition {
    OBJECT(TutorialConditionNoWindows, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/NoWindowsOpened";

    // What may go on in a calm moment.
    bool IgnoreDrag = true, IgnoreRestrictions = true, IgnoreWindows = false;

protected:
    void Begin() override;

private:
    void CheckInQueue();
    void Check();

    QueueConditions mergedCondition{};
};
