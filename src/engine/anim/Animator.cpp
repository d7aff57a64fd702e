/*
 * Drives one state machine per controller layer and writes their combined result to the object's
 * tree. Machines() builds the machines and parameter values on first use and again when the
 * controller is another, so calls work before the first update. Parameter calls change `values`,
 * and play calls change a machine; neither touches a member until Update(). That advances the
 * layers, applies the shared pose and sends the clip events, in this order.
 */
#include "engine/anim/Animator.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"

namespace Engine {

FIELDS(Animator, controller, speed, keepStateOnDisable)

void Animator::SetController(AnimatorController* value) {
    if (controller == value) return;
    controller = value;
    // This makes Machines() build anew for whatever controller is set.
    runningController = 0;
    machines.clear();
    // Before whoever takes over notes the members' values as those to come back to.
    WriteDefaultValues();
    Rebind();
}

// It compares ids, so a controller that was loaded into the field is noticed as well as one passed
// to SetController().
std::vector<StateMachine>& Animator::Machines() const {
    uint64_t wanted = controller ? controller.Id() : 0;
    if (std::exchange(runningController, wanted) == wanted) return machines;
    machines.clear();
    if (controller) {
        machines.reserve(controller->Layers().size());
        for (const AnimatorLayer& layer : controller->Layers()) machines.emplace_back(*controller, layer);
    }
    // Values are indexed by a parameter's place in the controller, so they must be refilled
    // whenever the controller changes.
    ResetValues();
    return machines;
}

StateMachine* Animator::Machine(int layer) const {
    return layer >= 0 && layer < LayerCount() ? &machines[layer] : nullptr;
}

void Animator::ResetValues() const {
    values.clear();
    values.reserve(Parameters().size());
    for (const AnimatorParameter& parameter : Parameters()) values.push_back(parameter.initial);
}

void Animator::WarnOfMissing(std::string_view what, AnimatorName name) const {
    // The controller remembers missed names, so one warning covers all animators that share it.
    if (controller && controller->IsFirstMiss(name.hash))
        Log::Warning(Format("There is no {0} \"{1}\"", what, name.text.empty() ? ToText(name.hash) : ToText(name.text)),
                     this);
}

std::span<const AnimatorParameter> Animator::Parameters() const {
    if (!controller) return {};
    return controller->Parameters();
}

float* Animator::FindValue(AnimatorName parameter) const {
    // Machines() has to be called first, since it fills the values that the place points into. The
    // pointer returned is good only until they are reset.
    int place = Machines().empty() ? -1 : controller->FindParameter(parameter.hash);
    if (place < 0) WarnOfMissing("parameter", parameter);
    return place < 0 ? nullptr : &values[place];
}

float Animator::GetFloat(AnimatorName name) const {
    float* value = FindValue(name);
    return value ? *value : 0;
}

void Animator::SetFloat(AnimatorName name, float value) {
    if (float* kept = FindValue(name)) *kept = value;
}

int Animator::FindState(AnimatorName state, int layer) const {
    // Machine() also makes sure the machines are built, which is why they may be indexed directly
    // after it.
    int place = Machine(layer) ? machines[layer].Definition().FindState(state.hash) : -1;
    if (place < 0) WarnOfMissing("state", state);
    return place;
}

bool Animator::Play(AnimatorName state, int layer, std::optional<float> normalizedTime) {
    return CrossFadeInFixedTime(state, 0, layer, normalizedTime);
}

bool Animator::PlayInFixedTime(AnimatorName state, int layer, float seconds) {
    int place = FindState(state, layer);
    // Starting 3 seconds into a state of 4 becomes 0.75. A state without length starts at 0, and
    // an unknown one fails in Play().
    float length = place < 0 ? 0 : machines[layer].LengthOf(place);
    return Play(state, layer, length > 0 ? seconds / length : 0);
}

bool Animator::CrossFade(AnimatorName state, float share, int layer, std::optional<float> normalizedTime) {
    // A share of 0.25 during a state of 2 seconds fades over 0.5 seconds.
    return CrossFadeInFixedTime(state, share * CurrentState(layer).length, layer, normalizedTime);
}

bool Animator::CrossFadeInFixedTime(AnimatorName state, float seconds, int layer, std::optional<float> normalizedTime) {
    int place = FindState(state, layer);
    if (place < 0) return false;
    // A running state is re-entered only when a time is given; otherwise it goes on, and the call
    // still returns true.
    if (normalizedTime || !machines[layer].IsRunning(place))
        machines[layer].Enter(place, seconds, normalizedTime.value_or(0));
    return true;
}

bool Animator::HasState(AnimatorName state, int layer) const {
    return Machine(layer) && machines[layer].Definition().FindState(state.hash) >= 0;
}

bool Animator::IsInTransition(int layer) const { return Machine(layer) && machines[layer].IsInTransition(); }

AnimatorStateInfo Animator::CurrentState(int layer) const {
    return Machine(layer) ? machines[layer].Current() : AnimatorStateInfo();
}

AnimatorStateInfo Animator::NextState(int layer) const {
    return Machine(layer) ? machines[layer].Next() : AnimatorStateInfo();
}

void Animator::Update(float seconds) {
    for (StateMachine& machine : Machines()) {
        // All layers share the values, so a trigger used up by an earlier layer is already gone
        // for the later ones.
        machine.Advance(seconds * speed, values, events);
        machine.AddAsLayer(pose, GetObject());
    }
    // One Apply() after all layers writes each member's final value, not those in between.
    pose.Apply(Pose::Released::Rests);
    events.SendTo(GetObject());
}

void Animator::OnAnimate() { Update(Clock::Delta()); }

void Animator::OnDisable() {
    // If the object is still active, only the component was switched off, and states and
    // parameters hold.
    if (keepStateOnDisable || GetObject().IsActiveInScene()) return;
    for (StateMachine& machine : Machines()) machine.Restart();
    ResetValues();
}

Routine WaitForAnimationEnd(Ref<Animator> animator, int layer, float longer) {
    // The frame lets a state that was just asked for begin. The animator may be destroyed
    // meanwhile, hence the check after it.
    co_await NextFrame();
    if (!animator) co_return;
    AnimatorStateInfo state =
        animator->IsInTransition(layer) ? animator->NextState(layer) : animator->CurrentState(layer);
    // At normalized time 2.25 in a state of 2 seconds, 0.75 of a round is left, so the wait is 1.5
    // seconds plus `longer`. It is worked out once, and later state changes don't alter it.
    co_await Seconds(longer + state.length * (1 - Repeat(state.normalizedTime, 1)));
}

}
