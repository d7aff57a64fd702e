/*
 * Forwards calls to one referenced animator, so that a clip's events can play a state on it or set
 * its parameters by name. While no animator is set, each call does nothing.
 */
#include "presentation/animators/AnimationInAnimation.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"

FIELDS(AnimationInAnimation, anim)
METHODS(AnimationInAnimation, SwitchAnimation, SetBool, SetTrigger)

void AnimationInAnimation::SwitchAnimation(std::string_view animName) {
    if (anim) anim->Play(animName);
}

void AnimationInAnimation::SetBool(std::string_view name, bool value) {
    if (anim) anim->SetBool(name, value);
}

void AnimationInAnimation::SetTrigger(std::string_view name) {
    if (anim) anim->SetTrigger(name);
}
