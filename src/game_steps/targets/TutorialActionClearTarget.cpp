/*
 * Clears the chosen lists, then updates the input restrictions so that they follow what is left,
 * and completes.
 */
#include "game_steps/targets/TutorialActionClearTarget.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"

FIELDS(TutorialActionClearTarget, ClearEntities, ClearUIs)
CONSTANTS(TutorialActionClearTarget, Name)

void TutorialActionClearTarget::Begin() {
    if (ClearEntities) Targets().clear();
    if (ClearUIs) UITargets().clear();
    InputRestrictions::UpdateRestrictions(TargetsKey());
    Complete();
}
