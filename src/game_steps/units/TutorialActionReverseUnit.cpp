/*
 * Passes one flag to the appearance part of each target that has one, then completes; other
 * targets are skipped without a message.
 */
#include "game_steps/units/TutorialActionReverseUnit.h"

#include "engine/object/Fields.h"
#include "game_steps/units/TargetParts.h"
#include "town/units/UnitAppearance.h"

FIELDS(TutorialActionReverseUnit, IsReversed)
CONSTANTS(TutorialActionReverseUnit, Name)

void TutorialActionReverseUnit::Begin() {
    for (UnitAppearance* appearance : TargetParts<UnitAppearance>(*this)) appearance->SetReverted(IsReversed);
    Complete();
}
