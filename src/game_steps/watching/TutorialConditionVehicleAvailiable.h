#pragma once

#include "quests/steps/TutorialStage.h"

// Waits until the first transport among the interface targets is back at its building; without one, for nothing.
class TutorialConditionVehicleAvailiable : public TutorialCondition {
    OBJECT(TutorialConditionVehicleAvailiable, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/VehicleAvailiable";

    bool completeIfAlreadyAvailiable = false;  // else it waits for the next return

protected:
    void Begin() override;
};
