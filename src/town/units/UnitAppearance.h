#pragma once

#include "engine/scene/Component.h"
#include "town/units/UnitPath.h"

namespace Engine {
class Animator;
}

// Shows what the unit beside it does. Its animator has the state or trigger "Move", the idle states, and perhaps the
// numbers "speed" and "random". Without a running animator every request is ignored.
class UnitAppearance : public Component {
    OBJECT(UnitAppearance, Component)
public:
    using States = std::vector<UnitPath::AnimationState>;
    static const int32_t idMove, idSpeed, idRandom;

    Ref<Engine::Animator> Animator;  // else the first at or below its object
    Ref<SceneObject> ScalingNode;    // what is mirrored; else its own object
    bool CallWithTriggers = false;   // states are asked for by triggers of their names, instead of being played
    StringHashed OnPauseAnimation;
    bool IsMoving = false;  // the walk has been started

    const States& IdleAnimationStates() const { return _idleAnimationStates; }
    bool IsAnimatorReady() const;

    // Mirrored, so that it looks to the right.
    virtual bool Reverted() const = 0;
    virtual void SetReverted(bool value) = 0;
    virtual void TurnToward(Vector3 position) = 0;
    virtual void TurnToPlayer() { TurnToward(GetObject().Position() + Vector3(1)); }

    // A forced state begins anew also when it is running.
    virtual void TriggerState(int32_t hash, bool forced);
    virtual void TriggerState(std::string_view name) { TriggerState(NameHash(name), false); }
    // At every step; the speed is a share of the unit's own.
    virtual void OnMove(Vector3 position, float speed);
    virtual void OnStop();
    virtual void OnPause();

    void SetSpeed(float value);
    // Gives "random" a new value every second, until the unit walks.
    void StartRandomUpdater();

    // Seconds: the length of the current state, and what is left of its present loop.
    float CurrentAnimationTime() const;
    float CurrentAnimationTimeLeft() const;
    // Until the current state has played once, or, precisely, until another has taken its place.
    RoutineHandle WaitForAnim(bool precise = false);

    // For characters in windows; the loops run on the owner. The first animation, if any, and then random idle states
    // for ever. Without idle states only the first animation is played, on the animator below the owner.
    static void StartAnimationLoop(UnitAppearance* unit, Component& owner, RoutineHandle& handle,
                                   const StringHashed& firstAnimation = {});
    static void StartSingleAnimationLoop(UnitAppearance* unit, Component& owner, RoutineHandle& handle,
                                         const StringHashed& animation);
    static Routine UpdateAnimation(Ref<Engine::Animator> animator, States animations, StringHashed firstAnimation);

    void OnLoaded() override;
    void OnWake() override;
    void OnDisable() override;

protected:
    SceneObject& GetScalingNode() const { return ScalingNode ? *ScalingNode : GetObject(); }

private:
    Engine::Animator* FindAnimator();
    Routine UpdateRandom();
    Routine RWaitForAnim();
    Routine RWaitForAnimPrecise();

    States _idleAnimationStates;
    std::vector<StringHashed> idleAnimationStates;  // short for states that have only a name

    bool gotSpeedParam = false, gotRandomParam = false;
    RoutineHandle randomUpdater;
};
