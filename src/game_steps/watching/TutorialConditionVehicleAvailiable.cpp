/*
 * Picks the first vehicle among the interface targets at the start, then completes at once or ties
 * Complete directly to that vehicle's return event.
 */
#include "game_steps/watching/TutorialConditionVehicleAvailiable.h"

#include "engine/object/Fields.h"
#include "game_steps/watching/FirstWith.h"
#include "town/vehicles/Vehicle.h"

FIELDS(TutorialConditionVehicleAvailiable, completeIfAlreadyAvailiable)
CONSTANTS(TutorialConditionVehicleAvailiable, Name)

void TutorialConditionVehicleAvailiable::Begin() {
    auto* vehicle = FirstWith<Vehicle>(UITargets());
    if (!vehicle || (completeIfAlreadyAvailiable && vehicle->Available())) Complete();
    else Listen<&Self::Complete>(vehicle->OnReturnEvent);
}
