/*
 * Hears of entity destructions from its start on and completes when the destroyed entity, compared
 * by address, is among the targets at that moment. With no targets it keeps waiting.
 */
#include "game_steps/watching/TutorialConditionEntityDestroyed.h"

#include "engine/object/Fields.h"
#include "game_steps/targets/TutorialActionSetTarget.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialConditionEntityDestroyed)
CONSTANTS(TutorialConditionEntityDestroyed, Name)

void TutorialConditionEntityDestroyed::Begin() {
    Listen<&Self::OnEntityDestroy>(EntityBase::OnEntityDestroy);
    TutorialActionSetTarget::UpdateAfterOthers();
}

void TutorialConditionEntityDestroyed::OnEntityDestroy(EntityBase& entity, bool) {
    if (std::count(Targets().begin(), Targets().end(), &entity)) Complete();
}
