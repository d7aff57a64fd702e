#pragma once

#include "engine/anim/AnimatorController.h"
#include "engine/anim/ClipMixer.h"

namespace Engine {

// All zero where there is no state.
struct AnimatorStateInfo {
    bool IsName(std::string_view name) const { return shortNameHash == NameHash(name); }

    int32_t shortNameHash = 0;
    float length = 0;          // in seconds, at the state's own speed
    float normalizedTime = 0;  // the whole part counts the rounds, and grows on after the end
    bool loop = false;
};

// One layer of a controller, running.
class StateMachine {
public:
    StateMachine(const AnimatorController& controller, const AnimatorLayer& layer);

    const AnimatorLayer& Definition() const { return *layer; }
    void Restart();
    void Enter(int state, float fadeSeconds, float normalizedTime);
    // It is in that state or on its way there, and the clip hasn't ended.
    bool IsRunning(int state) const;
    // Triggers that a transition uses are cleared in the values.
    void Advance(float seconds, std::span<float> values, ClipEventQueue& events);
    void AddAsLayer(Pose& pose, SceneObject& root) const { mixer.AddAsLayer(pose, root); }

    bool IsInTransition() const { return mixer.IsFading(); }
    // During a transition: the state that is being left, and the one that is being entered.
    AnimatorStateInfo Current() const;
    AnimatorStateInfo Next() const;
    float LengthOf(int state) const;

private:
    void FollowParameters(std::span<const float> values);
    bool IsDue(const AnimatorTransition& transition, float timeBefore, std::span<const float> values) const;
    AnimatorStateInfo InfoOf(const ClipPlayback& playback) const;

    const AnimatorController* controller;
    const AnimatorLayer* layer;
    ClipMixer mixer;
};

}
