#pragma once

#include "quests/steps/TutorialStage.h"

// Starts the repair of every ruin among the targets, for nothing.
class TutorialActionForceRepair : public TutorialAction {
    OBJECT(TutorialActionForceRepair, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/ForceRepair";

protected:
    void Begin() override;
};
