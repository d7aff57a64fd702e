/*
 * Asks each targeted ruin for a forced repair and completes in the same call, without waiting for
 * the work to end.
 */
#include "game_steps/repair/TutorialActionForceRepair.h"

#include "engine/object/Fields.h"
#include "entities/repair/EntityRepairable.h"

FIELDS(TutorialActionForceRepair)
CONSTANTS(TutorialActionForceRepair, Name)

void TutorialActionForceRepair::Begin() {
    for (EntityRepairable* ruin : GetTargets<EntityRepairable>()) ruin->TryRepair(/*forced*/ true);
    Complete();
}
