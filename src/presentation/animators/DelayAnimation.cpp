/*
 * Disables an animator and has a delayed call enable it again.
 */
#include "presentation/animators/DelayAnimation.h"

#include "core/time/Delay.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"

FIELDS(DelayAnimation, animator, delay)
METHODS(DelayAnimation, Restart)

void DelayAnimation::Restart() {
    // The callback captures this pointer rather than the component, so it doesn't read the field
    // again when it fires.
    Animator* held = animator;
    if (!held) return;
    held->SetEnabled(false);
    Delay::CallIn({held, [held] { held->SetEnabled(true); }}, delay);
}
