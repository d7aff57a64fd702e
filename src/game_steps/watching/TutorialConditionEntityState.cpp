#include "game_steps/watching/TutorialConditionEntityState.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialConditionEntityState, TargetState, AnyIsFine)
CONSTANTS(TutorialConditionEntityState, Name)

bool TutorialConditionEntityState::Holds() {
    auto isInState = [&](const EntityBase* target) { return target && target->CurrentEntityState() == TargetState; };
    return AnyIsFine ? std::ranges::any_of(Targets(), isInState) : std::ranges::all_of(Targets(), isInState);
}

void TutorialConditionEntityState::Begin() {
    if (Holds()) return Complete();
    for (EntityBase* target : Targets())
        if (target) Listen<&Self::OnStateChanged>(target->OnStateChangedEvent);
}

void TutorialConditionEntityState::OnStateChanged() {
    if (Holds()) Complete();
}
