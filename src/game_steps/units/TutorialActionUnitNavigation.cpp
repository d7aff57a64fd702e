/*
 * Writes the flag straight into each town unit found among the targets and completes, without
 * starting or stopping a walk itself.
 */
#include "game_steps/units/TutorialActionUnitNavigation.h"

#include "engine/object/Fields.h"
#include "game_steps/units/TargetParts.h"
#include "town/units/TownUnit.h"

FIELDS(TutorialActionUnitNavigation, UseNavigator)
CONSTANTS(TutorialActionUnitNavigation, Name)

void TutorialActionUnitNavigation::Begin() {
    for (TownUnit* unit : TargetParts<TownUnit>(*this)) unit->MoveAroundWithNavigator = UseNavigator;
    Complete();
}
