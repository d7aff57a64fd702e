/*
 * Picks one animator, waits in a routine for its animation to end, and then completes. Without an
 * animator it completes at once.
 */
#include "game_steps/visuals/TutorialActionWaitForAnim.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialActionWaitForAnim, Offset)
CONSTANTS(TutorialActionWaitForAnim, Name)

void TutorialActionWaitForAnim::Begin() {
    if (Animator* animator = FindAnimator()) StartRoutine(WaitForEnd(animator));
    else Complete();
}

// Keeps a routine that is still waiting from completing the step after it has ended.
void TutorialActionWaitForAnim::End() { StopAllRoutines(); }

// In a view it counts also where it is hidden.
Animator* TutorialActionWaitForAnim::FindAnimator() {
    // Entities come first: an interface target's animator is used only when no entity has one.
    for (const EntityBase* entity : Targets())
        if (auto* found = entity ? entity->GetViewComponentInChildren<Animator>() : nullptr) return found;
    for (const SceneObject* object : UITargets())
        if (auto* found = object ? object->GetComponentBelow<Animator>() : nullptr) return found;
    return nullptr;
}

Routine TutorialActionWaitForAnim::WaitForEnd(Ref<Animator> animator) {
    co_await WaitForAnimationEnd(animator, 0, Offset);
    Complete();
}
