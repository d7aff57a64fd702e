#include "game_steps/repair/TutorialConditionEntityRepaired.h"

#include "engine/object/Fields.h"
#include "entities/repair/EntityRepairable.h"

FIELDS(TutorialConditionEntityRepaired)
CONSTANTS(TutorialConditionEntityRepaired, Name)

bool TutorialConditionEntityRepaired::IsWhole() const { return target->IsRepaired() && !target->IsRepairing(); }

void TutorialConditionEntityRepaired::Begin() {
    target = GetTarget<EntityRepairable>();
    if (!target || IsWhole()) Complete();
    else target->OnRepaired.AddOnce<&TutorialConditionEntityRepaired::OnRepaired>(this);
}

void TutorialConditionEntityRepaired::End() {
    if (target) target->OnRepaired.Remove<&TutorialConditionEntityRepaired::OnRepaired>(this);
}

void TutorialConditionEntityRepaired::OnRepaired() {
    if (IsPlaying() && target && IsWhole()) Complete();
}
