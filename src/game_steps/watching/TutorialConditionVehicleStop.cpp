/*
 * Picks one vehicle at the start and completes at once or when that vehicle finishes. The finish
 * event belongs to the controller class and not to one vehicle, so the handler compares addresses.
 */
#include "game_steps/watching/TutorialConditionVehicleStop.h"

#include "engine/object/Fields.h"
#include "game_steps/watching/FirstWith.h"
#include "town/vehicles/VehicleController.h"
#include "town/vehicles/VehicleViewController.h"

FIELDS(TutorialConditionVehicleStop, completeIfAlreadyStop)
CONSTANTS(TutorialConditionVehicleStop, Name)

void TutorialConditionVehicleStop::Begin() {
    vehicle = FirstWith<VehicleViewController>(UITargets());
    if (!vehicle || (completeIfAlreadyStop && !vehicle->IsMove())) Complete();
    else Listen<&Self::OnFinished>(VehicleController::OnFinished);
}

void TutorialConditionVehicleStop::OnFinished(VehicleViewController& finished, VehiclePath*) {
    if (&finished == vehicle) Complete();
}
