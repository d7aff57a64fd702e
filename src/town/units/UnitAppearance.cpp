/*
 * Turns the walking and standing of a unit into states and parameters of its animator. OnMove
 * starts the walk once and then only sets the pace, and OnStop draws one of the idle states; the
 * flag IsMoving links them and also ends the routine that feeds the random parameter. The static
 * loops instead run on a handle of another component and fade from state to state, for a character
 * whose own component needn't take part.
 */
#include "town/units/UnitAppearance.h"

#include "core/collections/ExList.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"

FIELDS(UnitAppearance, Animator, ScalingNode, CallWithTriggers, OnPauseAnimation, _idleAnimationStates,
       idleAnimationStates)

const int32_t UnitAppearance::idMove = NameHash("Move"), UnitAppearance::idSpeed = NameHash("speed"),
              UnitAppearance::idRandom = NameHash("random");

// The whole loops already played are dropped: a length of 2 at 3.25 leaves 1.5 seconds.
static float LeftOfLoop(const AnimatorStateInfo& state) { return state.length * (1 - Repeat(state.normalizedTime, 1)); }

// A window asks the same of all characters; one that hasn't that state goes on as it is.
static void FadeTo(Animator& animator, const StringHashed& state) {
    constexpr float seconds = 0.1f;
    if (state.IsDefined() && animator.HasState(state.Hash())) animator.CrossFadeInFixedTime(state.Hash(), seconds);
}

void UnitAppearance::OnLoaded() {
    // The names move from one list to the other, and the first is left empty, so loading again
    // doesn't add them twice.
    for (StringHashed& name : std::exchange(idleAnimationStates, {})) _idleAnimationStates.emplace_back(name);
}

Animator* UnitAppearance::FindAnimator() {
    if (!Animator) Animator = GetObject().GetComponentBelow<Engine::Animator>(true);
    return Animator;
}

void UnitAppearance::OnWake() {
    // FindAnimator fills the field that the next line reads, so it has to come first.
    gotSpeedParam = FindAnimator() && Animator->HasParameter(idSpeed);
    gotRandomParam = Animator && Animator->HasParameter(idRandom);
    ScalingNode = &GetScalingNode();
    // On a copy in a window, which may have been given its first animation already, it is switched off.
    if (IsEnabled()) OnStop();
    else StartRandomUpdater();
}

// A hidden animator forgets its state, so the next walk has to be started again.
void UnitAppearance::OnDisable() { IsMoving = false; }

bool UnitAppearance::IsAnimatorReady() const { return Animator && Animator->IsInitialized(); }

void UnitAppearance::TriggerState(int32_t hash, bool forced) {
    constexpr float forcedStart = 0.04f;
    if (!IsAnimatorReady()) return;
    if (CallWithTriggers) Animator->SetTrigger(hash);
    else if (forced) Animator->PlayInFixedTime(hash, 0, forcedStart);
    else Animator->Play(hash);
}

void UnitAppearance::OnMove(Vector3, float speed) {
    if (!IsAnimatorReady()) return;
    // This is called in every step of a leg, but only the first may start the state, or the walk
    // would be triggered anew each frame.
    if (!std::exchange(IsMoving, true)) TriggerState(idMove, false);
    // Even a step without any pace plays at 0.1, and one at three times the usual pace at 2.5.
    SetSpeed(Clamp(speed, 0.1f, 2.5f));
}

void UnitAppearance::OnStop() {
    if (!IsAnimatorReady()) return;
    IsMoving = false;
    // A trigger that no transition has used yet would start the walk after the stop.
    if (CallWithTriggers) Animator->ResetTrigger(idMove);
    if (_idleAnimationStates.empty()) return;
    StartRandomUpdater();
    TriggerState(_idleAnimationStates[size_t(Random::Range(0, int(_idleAnimationStates.size())))].Hash(), true);
}

void UnitAppearance::OnPause() {
    if (OnPauseAnimation.IsDefined() && IsAnimatorReady()) Animator->Play(OnPauseAnimation.Hash());
}

void UnitAppearance::SetSpeed(float value) {
    if (gotSpeedParam && Animator) Animator->SetFloat(idSpeed, value);
}

void UnitAppearance::StartRandomUpdater() {
    // After a short walk the old routine may still be in its second of waiting, so a new one
    // starts only when none runs.
    if (gotRandomParam && IsAnimatorReady() && !randomUpdater) StartRoutine(randomUpdater, UpdateRandom());
}

Routine UnitAppearance::UpdateRandom() {
    do {
        Animator->SetFloat(idRandom, Random::Value());
        co_await Seconds(1);
    } while (!IsMoving && Animator);
}

float UnitAppearance::CurrentAnimationTime() const { return IsAnimatorReady() ? Animator->CurrentState().length : 0; }

float UnitAppearance::CurrentAnimationTimeLeft() const {
    return IsAnimatorReady() ? LeftOfLoop(Animator->CurrentState()) : 0;
}

RoutineHandle UnitAppearance::WaitForAnim(bool precise) {
    return StartRoutine(precise ? RWaitForAnimPrecise() : RWaitForAnim());
}

Routine UnitAppearance::RWaitForAnim() {
    co_await NextFrame();
    if (!IsAnimatorReady()) co_return;
    AnimatorStateInfo state = Animator->CurrentState();
    co_await Seconds(state.length * (1 - state.normalizedTime));
}

Routine UnitAppearance::RWaitForAnimPrecise() {
    if (!IsAnimatorReady()) co_return;
    // The state is watched instead of its time, so this also ends when it is cut short. A state
    // that is never left keeps it waiting.
    int32_t state = Animator->CurrentState().shortNameHash;
    while (IsAnimatorReady() && Animator->CurrentState().shortNameHash == state) co_await NextFrame();
}

void UnitAppearance::StartAnimationLoop(UnitAppearance* unit, Component& owner, RoutineHandle& handle,
                                        const StringHashed& firstAnimation) {
    // Stopped even if nothing follows, or the old loop would go on fading the animator to its own
    // states.
    handle.Stop();
    if (unit && !unit->_idleAnimationStates.empty()) {
        if (unit->FindAnimator())
            owner.StartRoutine(handle, UpdateAnimation(unit->Animator, unit->_idleAnimationStates, firstAnimation));
    } else if (auto* animator = owner.GetObject().GetComponentBelow<Engine::Animator>()) {
        FadeTo(*animator, firstAnimation);
    }
}

void UnitAppearance::StartSingleAnimationLoop(UnitAppearance* unit, Component& owner, RoutineHandle& handle,
                                              const StringHashed& animation) {
    handle.Stop();
    // With a list of one every draw gives the same state, which is thus repeated.
    if (animation.IsDefined() && unit && unit->FindAnimator())
        owner.StartRoutine(handle, UpdateAnimation(unit->Animator, {UnitPath::AnimationState(animation)}, animation));
}

// The arguments are taken by value, since the routine outlives the call that started it.
Routine UnitAppearance::UpdateAnimation(Ref<Engine::Animator> animator, States animations,
                                        StringHashed firstAnimation) {
    if (animator) FadeTo(*animator, firstAnimation);
    for (float extra = 0; !animations.empty();) {
        co_await NextFrame();
        if (!animator) break;
        AnimatorStateInfo next = animator->NextState();
        // During a fade the state to wait for is the next one; a length of zero means there is
        // none. The extra seconds belong to the state drawn in the round before.
        co_await Seconds(extra + LeftOfLoop(next.length > 0 ? next : animator->CurrentState()));
        // The animator may have gone during the wait, so it is checked again.
        if (!animator) break;
        const auto& drawn = animations[size_t(Random::Range(0, int(animations.size())))];
        extra = drawn.DurationOffset;
        FadeTo(*animator, drawn.AnimationName);
    }
}
