/*
 * Completes at once if there is no target or it is whole already, and otherwise checks again
 * whenever the target's OnRepaired fires.
 */
#include "game_steps/repair/TutorialConditionEntityRepaired.h"

#include "engine/object/Fields.h"
#include "entities/repair/EntityRepairable.h"

FIELDS(TutorialConditionEntityRepaired)
CONSTANTS(TutorialConditionEntityRepaired, Name)

bool TutorialConditionEntityRepaired::IsWhole() const { return target->IsRepaired() && !target->IsRepairing(); }

void TutorialConditionEntityRepaired::Begin() {
    target = GetTarget<EntityRepairable>();
    if (!target || IsWhole()) Complete();
    else Listen<&TutorialConditionEntityRepaired::OnRepaired>(target->OnRepaired);
}

void TutorialConditionEntityRepaired::OnRepaired() {
    // The event alone isn't enough: while IsRepairing still holds, the wait goes on.
    if (IsPlaying() && target && IsWhole()) Complete();
}
