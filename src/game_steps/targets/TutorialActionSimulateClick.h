#pragma once

#include "quests/steps/TutorialStage.h"

// Taps each entity target for the player.
class TutorialActionSimulateClick : public TutorialAction {
    OBJECT(TutorialActionSimulateClick, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/SimulateClick";

protected:
    void Begin() override;
};
