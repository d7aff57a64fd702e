/*
 * Changes the state of each target that still exists, over a copy of the list, as a change may
 * alter the targets.
 */
#include "game_steps/entities/TutorialActionChangeState.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialActionChangeState, NewState)
CONSTANTS(TutorialActionChangeState, Name)

void TutorialActionChangeState::Begin() {
    for (EntityBase* target : TargetList(Targets()))
        if (target) target->StateChange(NewState);
    Complete();
}
