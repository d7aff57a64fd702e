#pragma once

#include "quests/steps/TutorialStage.h"

// Changes nothing: scripts name it for a speed-up that the game no longer has.
class TutorialActionPartialSpeedup : public TutorialAction {
    OBJECT(TutorialActionPartialSpeedup, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/SpeedupPartial";

protected:
    void Begin() override { Complete(); }
};
