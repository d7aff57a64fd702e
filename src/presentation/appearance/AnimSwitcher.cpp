/*
 * Plays one named state on all its animators when enabled and another on Show, skipping empty
 * entries.
 */
#include "presentation/appearance/AnimSwitcher.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"

FIELDS(AnimSwitcher, Targets, OffAnim, OnAnim)

RoutineHandle AnimSwitcher::Show() {
    Play(OnAnim);
    // The handle is empty because nothing here runs over time.
    return {};
}

void AnimSwitcher::Play(std::string_view state) {
    for (Animator* animator : Targets)
        if (animator) animator->Play(state);
}
