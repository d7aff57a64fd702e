/*
 * Hands the curve to the walking code of the base, which calls SetWalking for each unit; without a
 * curve it logs an error and completes.
 */
#include "game_steps/units/TutorialActionMovePath.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "presentation/behaviours/BezierPath.h"
#include "town/units/Unit.h"

FIELDS(TutorialActionMovePath, Path)
CONSTANTS(TutorialActionMovePath, Name)

void TutorialActionMovePath::Begin() {
    if (Path) return Base::Begin();
    Log::Error("Path not specified!", this);
    Complete();
}

bool TutorialActionMovePath::SetWalking(Unit& unit) { return Path && unit.Move(*Path); }
