#pragma once

#include "quests/steps/TutorialStage.h"

class VehiclePath;
class VehicleViewController;

// Waits until the first steered vehicle among the interface targets has come to the end of its path; without one, for
// nothing.
class TutorialConditionVehicleStop : public TutorialCondition {
    OBJECT(TutorialConditionVehicleStop, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/Transport/VehicleIsStop";

    bool completeIfAlreadyStop = false;  // else it waits for the end of the next path

protected:
    void Begin() override;

private:
    void OnFinished(VehicleViewController& finished, VehiclePath* path);

    Ref<VehicleViewController> vehicle;
};
