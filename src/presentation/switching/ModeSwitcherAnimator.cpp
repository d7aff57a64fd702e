/*
 * Writes a mode's settings into an animator, truth values before triggers, so the new values are
 * in place when a trigger is set.
 */
#include "presentation/switching/ModeSwitcherAnimator.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"

FIELDS(ModeSwitcherAnimator::Controls, name, value)
FIELDS(ModeSwitcherAnimator, _animator, controls, triggers)

void ModeSwitcherAnimator::Apply(const Component&, bool) {
    if (!_animator) return;
    for (const Controls& control : controls) _animator->SetBool(control.name, control.value);
    for (const std::string& trigger : triggers) _animator->SetTrigger(trigger);
}
