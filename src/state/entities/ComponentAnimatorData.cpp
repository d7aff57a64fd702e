/*
 * Gathers the animators when a view appears and passes each call on to those that know the name,
 * while time and length are read from a single one.
 */
#include "state/entities/ComponentAnimatorData.h"

#include "engine/object/Fields.h"

FIELDS(ComponentAnimatorData)

void ComponentAnimatorData::OnViewEnable(EntityView& view) {
    // A snapshot: an animator added below the view later is not reached until a view is enabled
    // again.
    auto found = view.GetObject().GetComponentsBelow<Animator>(true);
    animators.assign(found.begin(), found.end());
}

bool ComponentAnimatorData::HasParameter(AnimatorName name) const {
    return std::ranges::any_of(animators, [&](Animator* animator) { return animator && animator->HasParameter(name); });
}

void ComponentAnimatorData::SetBool(AnimatorName name, bool value) {
    for (Animator* animator : animators)
        if (animator && animator->HasParameter(name)) animator->SetBool(name, value);
}

void ComponentAnimatorData::SetTrigger(AnimatorName name) {
    for (Animator* animator : animators)
        if (animator && animator->HasParameter(name)) animator->SetTrigger(name);
}

void ComponentAnimatorData::SwitchToState(AnimatorName state) {
    for (Animator* animator : animators)
        if (animator && animator->HasState(state)) animator->Play(state);
}

float ComponentAnimatorData::TimeTillAnimationEnd() const {
    AnimatorStateInfo state = CurrentState();
    // Time counts in rounds. At 2.25 with a length of 2 seconds, a loop has played 0.25 and has
    // 1.5 seconds left; a state that doesn't loop is clamped to 1 and has 0.
    float played = state.loop ? Repeat(state.normalizedTime, 1) : Clamp01(state.normalizedTime);
    return (1 - played) * state.length;
}

AnimatorStateInfo ComponentAnimatorData::CurrentState() const {
    // An animator that isn't initialized yet is passed over, so a later one may answer; if none
    // can, the result is a default state.
    for (Animator* animator : animators)
        if (animator && animator->IsInitialized()) return animator->CurrentState();
    return {};
}
