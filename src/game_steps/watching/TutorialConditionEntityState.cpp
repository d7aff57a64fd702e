/*
 * Checks the targets at the start and again at their state changes, until any or all of them are
 * in TargetState. Both ways end in Succeed, which may cut the target list before it completes.
 */
#include "game_steps/watching/TutorialConditionEntityState.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialConditionEntityState, TargetState, AnyIsFine, DropOthers)
CONSTANTS(TutorialConditionEntityState, Name)

bool TutorialConditionEntityState::IsInState(const EntityBase* target) const {
    return target && target->CurrentEntityState() == TargetState;
}

bool TutorialConditionEntityState::Holds() {
    auto isInState = [&](const EntityBase* target) { return IsInState(target); };
    // An empty list fails with AnyIsFine and passes without it. A null target is in no state, so
    // it blocks the check for all.
    return AnyIsFine ? std::ranges::any_of(Targets(), isInState) : std::ranges::all_of(Targets(), isInState);
}

void TutorialConditionEntityState::Begin() {
    if (Holds()) return Succeed();
    for (EntityBase* target : Targets())
        if (target) Listen<&Self::OnStateChanged>(target->OnStateChangedEvent);
}

void TutorialConditionEntityState::OnStateChanged() {
    if (Holds()) Succeed();
}

void TutorialConditionEntityState::Succeed() {
    if (DropOthers) {
        // Null targets go too.
        std::erase_if(Targets(), [&](const EntityBase* target) { return !IsInState(target); });
        InputRestrictions::UpdateRestrictions(TargetsKey());
    }
    Complete();
}
