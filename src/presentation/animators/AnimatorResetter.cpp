/*
 * Makes an animator keep its state while disabled, and writes its default values when the object
 * is enabled again.
 */
#include "presentation/animators/AnimatorResetter.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"

FIELDS(AnimatorResetter, Animator)

void AnimatorResetter::OnWake() {
    if (!Animator) Animator = GetObject().GetComponentBelow<Engine::Animator>();
    if (Animator) Animator->SetKeepStateOnDisable(true);
}

void AnimatorResetter::OnEnable() {
    // The flag is cleared as it is read, so the first enable, with no disable before it, writes
    // nothing.
    if (std::exchange(requireRestore, false) && Animator) Animator->WriteDefaultValues();
}
