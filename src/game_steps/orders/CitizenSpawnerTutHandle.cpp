/*
 * Passes its flag to the citizen spawner, if there is one, and completes at once in either case.
 */
#include "game_steps/orders/CitizenSpawnerTutHandle.h"

#include "engine/object/Fields.h"
#include "town/life/CitizenSpawner.h"

FIELDS(CitizenSpawnerTutHandle, IsEnabled)
CONSTANTS(CitizenSpawnerTutHandle, Name)

void CitizenSpawnerTutHandle::Begin() {
    if (CitizenSpawner* spawner = CitizenSpawner::Instance()) spawner->SetSpawningEnabled(IsEnabled);
    Complete();
}
