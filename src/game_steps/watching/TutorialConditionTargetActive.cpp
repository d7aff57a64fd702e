/*
 * Checks the targets at the start and, if that fails, once a frame in a routine until it holds.
 */
#include "game_steps/watching/TutorialConditionTargetActive.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialConditionTargetActive, AnyIsFine)
CONSTANTS(TutorialConditionTargetActive, Name)

// Each list from its end, the interface first.
bool TutorialConditionTargetActive::Holds() {
    const UITargetList& objects = UITargets();
    const TargetList& entities = Targets();
    if (objects.empty() && entities.empty()) return true;
    // One comparison serves both modes: with AnyIsFine the first target that is there returns
    // true, without it the first that is missing returns false.
    for (size_t i = objects.size(); i-- > 0;)
        if ((objects[i] && objects[i]->IsActiveInScene()) == AnyIsFine) return AnyIsFine;
    for (size_t i = entities.size(); i-- > 0;)
        if ((entities[i] && entities[i]->ViewObject()) == AnyIsFine) return AnyIsFine;
    // No target has decided it: none was there, or none was missing.
    return !AnyIsFine;
}

void TutorialConditionTargetActive::Begin() {
    if (Holds()) Complete();
    else StartRoutine(Wait());
}

Routine TutorialConditionTargetActive::Wait() {
    do co_await NextFrame();
    while (!Holds());
    Complete();
}
