/*
 * Begin starts a routine that completes the step and may first move the shared target lists into
 * the step's own; End stops the routine and moves them back.
 */
#include "quests/steps/TutorialActionWait.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"

FIELDS(TutorialActionWait, Seconds, TemporaryRemoveTargets)
CONSTANTS(TutorialActionWait, Name)

template <class List> static void MoveAll(List& from, List& to) {
    // Appends instead of swapping, so what was added to the shared lists during the wait is kept.
    to.insert(to.end(), from.begin(), from.end());
    from.clear();
}

void TutorialActionWait::Begin() {
    if (TemporaryRemoveTargets) {
        MoveAll(Targets(), targets);
        MoveAll(UITargets(), uiTargets);
        InputRestrictions::UpdateRestrictions(TargetsKey());
    }
    StartRoutine(CompleteInTime());
}

Routine TutorialActionWait::CompleteInTime() {
    co_await Engine::Seconds(Seconds);
    Complete();
}

void TutorialActionWait::End() {
    // A routine left over from a wait that was cut short could complete a later one too early.
    StopAllRoutines();
    if (!TemporaryRemoveTargets) return;
    MoveAll(targets, Targets());
    MoveAll(uiTargets, UITargets());
    InputRestrictions::UpdateRestrictions(TargetsKey());
}

std::string TutorialActionWait::Autoname() const {
    return TutorialAction::Autoname() + (Seconds > 0 ? Format(" for {0} seconds", Seconds) : " for update");
}
