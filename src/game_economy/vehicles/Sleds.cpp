/*
 * Animates a sleigh through a flight: idle when parked, a take-off before the way out, walking or
 * running in the air, and an effect on return. StartPathPrepareRoutine sets the first animation;
 * OnMove then smooths the speed into speedSaved and calls ShowGait when that crosses the border.
 * The animator and any reindeer may be missing, so each use tests for them.
 */
#include "game_economy/vehicles/Sleds.h"

#include "engine/anim/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Random.h"
#include "presentation/effects/AudioController.h"
#include "presentation/effects/Effects.h"
#include "town/units/UnitAppearance2D.h"

FIELDS(Sleds, animator, Reindeers, Shadows)

static constexpr float fadeShare = 0.2f, fadeSeconds = 0.2f;

void Sleds::OnWake() {
    Vehicle::OnWake();
    EnableColliders(true);
    groundShadows.Remember(Shadows);
    SetStayAnim();
}

void Sleds::SetStayAnim() {
    if (animator) animator->CrossFadeInFixedTime("stay", fadeSeconds);
    for (UnitAppearance2D* reindeer : Reindeers) {
        if (!reindeer) continue;
        reindeer->IsMoving = false;
        reindeer->StartRandomUpdater();
        const auto& states = reindeer->IdleAnimationStates();
        if (!reindeer->IsAnimatorReady() || states.empty()) continue;
        // Slight differences in pace, with the random state and phase below, keep the reindeer
        // from moving in unison.
        reindeer->Animator->SetSpeed(Random::Range(0.97f, 1.03f));
        const auto& state = states[size_t(Random::Range(0, int(states.size())))];
        reindeer->Animator->CrossFade(state.Hash(), fadeShare, 0, Random::Value());
    }
}

Routine Sleds::StartPathPrepareRoutine(SharedPath) {
    if (!IsGoingOut()) {
        if (animator) animator->Play("run_back");
        for (UnitAppearance2D* reindeer : Reindeers)
            if (reindeer) reindeer->TriggerState("go_2");
        co_await NextFrame();
        co_return;
    }
    if (animator) animator->Play("stay_takes");
    // The sound and the reindeer's walk wait until the take-off animation is over.
    co_await WaitForAnimationEnd(animator);
    AudioController::Play("sleds", GetObject().Position());
    if (animator) animator->CrossFadeInFixedTime("go", fadeSeconds);
    for (UnitAppearance2D* reindeer : Reindeers)
        if (reindeer && reindeer->IsAnimatorReady()) reindeer->Animator->CrossFade("go", fadeShare);
}

void Sleds::OnMove(SceneObject&, Vector3 previous, Vector3 current, Quaternion) {
    constexpr float smoothing = 0.05f, fastFrom = 0.6f;
    groundShadows.Follow(current.y, false);

    Vector3 step = current - previous;
    float seconds = Clock::Delta();
    // The squared step by its time: at 60 frames a second, 6 units a second make steps of 0.1, and
    // 0.01 / (1/60) = 0.6, which is fastFrom. A stopped clock gives 0 rather than a division by
    // zero.
    float speed = seconds > 0 ? (step.x * step.x + step.z * step.z) / seconds : 0;
    bool wasFast = speedSaved > fastFrom;
    // Each step goes 5% of the way, so one jerky frame hardly matters: from 0, a steady 1.2 passes
    // 0.6 on the 14th step.
    speedSaved = Lerp(speedSaved, speed, smoothing);
    bool isFast = speedSaved > fastFrom;
    if (isFast != wasFast) ShowGait(isFast);
    // This takes the unsmoothed speed; from 0.08 on, the playback is at its full pace.
    for (UnitAppearance2D* reindeer : Reindeers)
        if (reindeer && reindeer->Animator) reindeer->Animator->SetSpeed(Clamp(0.6f + speed * 5, 0.6f, 1.f));
}

void Sleds::ShowGait(bool fast) {
    if (animator) {
        const char* state = IsGoingOut() ? fast ? "run" : "go" : fast ? "run_back" : "go_back";
        animator->CrossFadeInFixedTime(state, fadeSeconds);
    }
    for (UnitAppearance2D* reindeer : Reindeers)
        if (reindeer && reindeer->IsAnimatorReady())
            reindeer->Animator->CrossFade(fast ? "go_2" : "go", fadeShare, 0, Random::Value());
}

void Sleds::OnReturn() {
    SetStayAnim();
    Vehicle::OnReturn();
    Effects::Play(GetObject().Position());
}
