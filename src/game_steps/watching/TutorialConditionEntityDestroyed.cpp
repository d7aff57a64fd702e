#include "game_steps/watching/TutorialConditionEntityDestroyed.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialConditionEntityDestroyed)
CONSTANTS(TutorialConditionEntityDestroyed, Name)

void TutorialConditionEntityDestroyed::Begin() { Listen<&Self::OnEntityDestroy>(EntityBase::OnEntityDestroy); }

void TutorialConditionEntityDestroyed::OnEntityDestroy(EntityBase& entity, bool) {
    if (std::count(Targets().begin(), Targets().end(), &entity)) Complete();
}
