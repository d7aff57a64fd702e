/*
 * Writes one speed into the unit of each target that has one, then completes; other targets are
 * skipped.
 */
#include "game_steps/units/TutorialActionUnitSpeed.h"

#include "engine/object/Fields.h"
#include "game_steps/units/TargetParts.h"
#include "town/units/Unit.h"

FIELDS(TutorialActionUnitSpeed, Speed)
CONSTANTS(TutorialActionUnitSpeed, Name)

void TutorialActionUnitSpeed::Begin() {
    for (Unit* unit : TargetParts<Unit>(*this)) unit->Speed = Speed;
    Complete();
}
