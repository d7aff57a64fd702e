/*
 * Sends one trigger to each animator in its list, from the last to the first, and skips empty
 * entries.
 */
#include "presentation/animators/AnimatorSync.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"

FIELDS(AnimatorSync, _animators)
METHODS(AnimatorSync, StartAnimate, StopAnimate)

void AnimatorSync::Trigger(std::string_view name) {
    for (size_t i = _animators.size(); i-- > 0;)
        if (_animators[i]) _animators[i]->SetTrigger(name);
}
