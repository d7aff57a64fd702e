#pragma once

#include "engine/anim/StateMachine.h"
#include "engine/scene/Component.h"

namespace Engine {

// A state or parameter, by its name or by the NameHash of that. Only for passing: it doesn't own the text.
struct AnimatorName {
    AnimatorName(int32_t hash) : hash(hash) {}
    template <std::convertible_to<std::string_view> Text>
    AnimatorName(const Text& name) : text(name), hash(NameHash(text)) {}

    std::string_view text;
    int32_t hash;
};

// Runs an AnimatorController on its object's tree. A member that no state writes any more goes back to what it was.
// Hiding the object resets states and parameters; switching only the component off holds them.
// An unknown state or parameter is one warning and changes nothing; without a controller all calls are silent.
class Animator : public Component {
    OBJECT(Animator, Component)
public:
    AnimatorController* Controller() const { return controller; }
    // Another one begins in its first states, with its own parameters.
    void SetController(AnimatorController* value);
    bool IsInitialized() const { return controller && GetObject().IsActiveInScene(); }

    float Speed() const { return speed; }
    void SetSpeed(float value) { speed = value; }
    void SetKeepStateOnDisable(bool value) { keepStateOnDisable = value; }

    std::span<const AnimatorParameter> Parameters() const;
    bool HasParameter(AnimatorName name) const { return controller && controller->FindParameter(name.hash) >= 0; }
    float GetFloat(AnimatorName name) const;
    int GetInteger(AnimatorName name) const { return RoundTo(GetFloat(name)); }
    bool GetBool(AnimatorName name) const { return GetFloat(name) != 0; }
    void SetFloat(AnimatorName name, float value);
    void SetInteger(AnimatorName name, int value) { SetFloat(name, float(value)); }
    void SetBool(AnimatorName name, bool value) { SetFloat(name, value); }
    // It stays set until a transition uses it.
    void SetTrigger(AnimatorName name) { SetFloat(name, 1); }
    void ResetTrigger(AnimatorName name) { SetFloat(name, 0); }

    // These are false for a state that isn't there. It can be read back at once, and shows with the next update.
    // Without a time, a state that is running goes on, and one that has ended begins again.
    bool Play(AnimatorName state, int layer = 0, std::optional<float> normalizedTime = {});
    bool PlayInFixedTime(AnimatorName state, int layer, float seconds);
    // Over a share of the current state's length.
    bool CrossFade(AnimatorName state, float share, int layer = 0, std::optional<float> normalizedTime = {});
    bool CrossFadeInFixedTime(AnimatorName state, float seconds, int layer = 0,
                              std::optional<float> normalizedTime = {});

    int LayerCount() const { return int(Machines().size()); }
    bool HasState(AnimatorName state, int layer = 0) const;
    bool IsInTransition(int layer = 0) const;
    AnimatorStateInfo CurrentState(int layer = 0) const;
    AnimatorStateInfo NextState(int layer = 0) const;

    // With 0, a change shows at once.
    void Update(float seconds);
    // Gives all members back what they held before they were animated.
    void WriteDefaultValues() { pose.Apply(Pose::Released::Rests); }
    // After objects of the tree were exchanged.
    void Rebind() { pose.Rebind(); }

    void OnDisable() override;
    void OnAnimate() override;

private:
    std::vector<StateMachine>& Machines() const;
    StateMachine* Machine(int layer) const;
    int FindState(AnimatorName state, int layer) const;
    float* FindValue(AnimatorName parameter) const;
    void WarnOfMissing(std::string_view what, AnimatorName name) const;
    void ResetValues() const;

    Ref<AnimatorController> controller;
    float speed = 1;
    bool keepStateOnDisable = false;

    // Set up when first asked for, since others may call before this component has woken.
    mutable uint64_t runningController = 0;
    mutable std::vector<StateMachine> machines;
    mutable std::vector<float> values;
    ClipEventQueue events;
    Pose pose;
};

// Waits a frame, then for the rest of the round of the state that the animator is in or on its way to, and so many
// seconds longer.
Routine WaitForAnimationEnd(Ref<Animator> animator, int layer = 0, float longer = 0);

}
