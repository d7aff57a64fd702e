#pragma once

#include "quests/steps/TutorialStage.h"

// Waits that long, and at least a frame.
class TutorialActionWait : public TutorialAction {
    OBJECT(TutorialActionWait, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/Wait";

    float Seconds = 1;
    bool TemporaryRemoveTargets = false;  // so that they take no touches meanwhile

    std::string Autoname() const override;

protected:
    void Begin() override;
    void End() override;

private:
    Routine CompleteInTime();

    TargetList targets;
    UITargetList uiTargets;
};
