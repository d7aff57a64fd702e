/*
 * Runs one layer's states by starting their clips in a mixer, whose newest playback is the state
 * that counts. Each Advance sets speeds and times from the parameter values, moves the mixer, then
 * takes at most one transition. The controller and layer are held by pointer and must outlive
 * this. The values belong to the caller and are changed only to clear triggers.
 */
#include "engine/anim/StateMachine.h"

namespace Engine {

StateMachine::StateMachine(const AnimatorController& controller, const AnimatorLayer& layer)
    : controller(&controller), layer(&layer) {
    Restart();
}

void StateMachine::Restart() {
    if (!layer->states.empty()) Enter(0, 0, 0);
}

void StateMachine::Enter(int state, float fadeSeconds, float normalizedTime) {
    ClipPlayback playback{.clip = layer->states[state].clip, .state = state};
    // A normalized time of 1.5 in a clip of 2 seconds starts at 3 seconds, in its second round.
    playback.elapsed = double(normalizedTime) * playback.Length();
    mixer.Start(playback, fadeSeconds);
}

bool StateMachine::IsRunning(int state) const {
    return !mixer.IsEmpty() && mixer.All().back().state == state && !mixer.All().back().HasEnded();
}

void StateMachine::Advance(float seconds, std::span<float> values, ClipEventQueue& events) {
    if (mixer.IsEmpty()) return;
    // Taken before anything moves, as IsDue compares it with the time after the step.
    float timeBefore = mixer.Leading().NormalizedTime();
    FollowParameters(values);
    mixer.Advance(seconds, events);

    // One a frame, so that a ring of transitions can't hang.
    auto taken = std::ranges::find_if(layer->transitions, [&](auto& way) { return IsDue(way, timeBefore, values); });
    if (taken == layer->transitions.end()) return;
    // Only the triggers of the transition taken are used up; others stay set for a later frame.
    for (const AnimatorCondition& condition : taken->conditions)
        if (controller->Parameters()[condition.parameter].type == AnimatorParameter::Type::Trigger)
            values[condition.parameter] = 0;
    Enter(taken->toState, taken->fade, 0);
    // Again, so that the state just entered has its speed and time before it is first shown.
    FollowParameters(values);
}

void StateMachine::FollowParameters(std::span<const float> values) {
    for (ClipPlayback& playback : mixer.All()) {
        const AnimatorState& state = layer->states[playback.state];
        playback.speed = state.speed * (state.speedParameter < 0 ? 1 : values[state.speedParameter]);
        if (state.timeParameter < 0) continue;
        // The parameter alone sets the time, so the mixer mustn't move it on.
        playback.speed = 0;
        playback.elapsed = double(values[state.timeParameter]) * playback.Length();
    }
}

bool StateMachine::IsDue(const AnimatorTransition& transition, float timeBefore, std::span<const float> values) const {
    const ClipPlayback& playing = mixer.All().back();
    // A transition from any state doesn't enter the state that is already playing, which would
    // restart it every frame, unless a trigger asks for it.
    bool leadsOn = transition.fromState >= 0 ? transition.fromState == playing.state
                                             : transition.toState != playing.state || transition.hasTrigger;
    if (!leadsOn) return false;
    if (transition.at) {
        float past = playing.NormalizedTime() - *transition.at;
        bool loops = playing.clip && playing.clip->IsLooping();
        if (past < 0 && playing.Length() > 0) return false;
        // A loop is due only in the step that passes the point. With the point at 0.75, going from
        // 1.7 to 1.8 passes it, but 1.8 to 1.9 doesn't.
        if (loops && std::floor(past) == std::floor(timeBefore - *transition.at)) return false;
    }
    return std::ranges::all_of(transition.conditions, [&](auto& test) { return test.Holds(values[test.parameter]); });
}

float StateMachine::LengthOf(int place) const {
    const AnimatorState& state = layer->states[place];
    float length = state.clip ? state.clip->Length() : 0;
    // A clip of 4 seconds at speed -2 lasts 2. Speed parameters aren't counted.
    return state.speed == 0 ? length : length / std::abs(state.speed);
}

AnimatorStateInfo StateMachine::InfoOf(const ClipPlayback& playback) const {
    return {layer->states[playback.state].nameHash, LengthOf(playback.state), playback.NormalizedTime(),
            playback.clip && playback.clip->IsLooping()};
}

AnimatorStateInfo StateMachine::Current() const {
    auto all = mixer.All();
    // The state being left stands just before the newest one, even when an interrupted fade leaves
    // older ones in front.
    return all.empty() ? AnimatorStateInfo() : InfoOf(all[all.size() - (IsInTransition() ? 2 : 1)]);
}

AnimatorStateInfo StateMachine::Next() const {
    return IsInTransition() ? InfoOf(mixer.All().back()) : AnimatorStateInfo();
}

}
