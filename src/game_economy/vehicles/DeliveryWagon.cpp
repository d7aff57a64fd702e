/*
 * Matches the animations of a wagon, its horses and its bag to Vehicle's trips and to the board's
 * pay. StartPathPrepareRoutine plays the loading, OnPathBegin starts the walking and running, and
 * SetStayAnim picks the pose at home. Init listens to the board, so that the effects of collected
 * items are held back until the wagon's giving animation has begun. The timed leg animations share
 * one handle, legAnimations, through which an arrival ends them.
 */
#include "game_economy/vehicles/DeliveryWagon.h"

#include "core/time/Delay.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "game_economy/board/EntityBoard.h"
#include "presentation/effects/Effects.h"

FIELDS(DeliveryWagon, shadows, readyEffect, bag, wagonAnimator, animGiveWagon, animIdle, animWaitCollectWagon,
       animMoveInWagon, animMoveOutWagon, animRunInWagon, animRunOutWagon, animStartWagon, horses, animGoHorse,
       animRunHorse, animStayHorse, animGiveHorse, animTakeHorse)

EntityBoard* DeliveryWagon::Owner() const { return dynamic_cast<EntityBoard*>(Vehicle::Owner()); }

void DeliveryWagon::OnWake() {
    groundShadows.Remember(shadows);
    Vehicle::OnWake();
}

void DeliveryWagon::Init(EntityBase* entity, EntityData& kind) {
    Vehicle::Init(entity, kind);
    EntityBoard* board = Owner();
    if (!board) return;
    board->OnBeforeCollectReward.Add<&DeliveryWagon::DoBeforeCollect>(this);
    board->OnCollectReward.Add<&DeliveryWagon::OnCollected>(this);
    SetStayAnim();
}

void DeliveryWagon::SummonInstant() {
    legAnimations.Stop();
    Vehicle::SummonInstant();
    // The pose comes after the base's call, since SetStayAnim does nothing until the wagon is
    // available.
    SetStayAnim(false);
}

// Animations

void DeliveryWagon::Play(const StringHashed& wagonState, const StringHashed& horseState) {
    if (wagonAnimator) wagonAnimator->Play(wagonState.Hash());
    for (Animator* horse : horses)
        if (horse) horse->Play(horseState.Hash());
}

void DeliveryWagon::FadeHorses(const StringHashed& state, float seconds) {
    for (Animator* horse : horses)
        if (horse) horse->CrossFadeInFixedTime(state.Hash(), seconds);
}

float DeliveryWagon::RestOfState() const {
    if (!wagonAnimator) return 0;
    AnimatorStateInfo state = wagonAnimator->CurrentState();
    // For a looping state the whole rounds are dropped: a length of 2 at a normalized time of 3.25
    // leaves 2 * 0.75, or 1.5 seconds.
    return state.length * (1 - Repeat(state.normalizedTime, 1));
}

Vector3 DeliveryWagon::BagPosition() const { return (bag ? *bag : GetObject()).Position(); }

void DeliveryWagon::SetStayAnim(bool playPuff) {
    if (!Available()) return;
    if (bag) bag->SetActive(true);
    const EntityBoard* board = Owner();
    bool isPayWaiting = board && board->GotRewards();
    if (readyEffect) readyEffect->SetActive(isPayWaiting);
    // Waiting pay returns early, without the puff at the wagon; PlayGoldAppearing plays one at the
    // bag instead.
    if (isPayWaiting) {
        StartRoutine(PlayGoldAppearing());
        return FadeHorses(animStayHorse, 0);
    }
    if (board) {
        if (wagonAnimator) wagonAnimator->CrossFadeInFixedTime(animIdle.Hash(), 0);
        FadeHorses(animStayHorse, 0);
    } else {
        Play(animIdle, animStayHorse);
    }
    if (playPuff) Effects::Play(GetObject().Position());
}

Routine DeliveryWagon::PlayGoldAppearing() {
    if (wagonAnimator) wagonAnimator->CrossFadeInFixedTime(animWaitCollectWagon.Hash(), 0);
    co_await WaitForAnimationEnd(wagonAnimator);
    Effects::Play(BagPosition());
}

// Pay

void DeliveryWagon::OnCollected(bool collected) {
    // Ends the delay that DoBeforeCollect began, so the two must stay paired. It ends on failure
    // as well, and then the held effects are played at once.
    PlayerItems::EffectStack gains = PlayerItems::EffectDelayEnd();
    if (collected) StartRoutine(PlayCollectRoutine(std::move(gains)));
    else PlayerItems::EffectDelayExecute(std::move(gains));
    if (readyEffect) readyEffect->SetActive(false);
}

Routine DeliveryWagon::PlayCollectRoutine(PlayerItems::EffectStack gains) {
    constexpr float fade = 0.2f, untilGains = 1, untilIdle = 2;
    if (wagonAnimator) wagonAnimator->CrossFadeInFixedTime(animGiveWagon.Hash(), fade);
    FadeHorses(animGiveHorse, fade);
    for (auto& gain : gains) gain.Object = bag ? bag.Get() : &GetObject();
    co_await Seconds(untilGains);
    PlayerItems::EffectDelayExecute(std::move(gains));
    co_await Seconds(untilIdle);
    // Three seconds after the start the wagon may have left; SetStayAnim then changes nothing.
    SetStayAnim();
}

// The trip

void DeliveryWagon::OnPathBegin(const PathData&) {
    constexpr float untilPuff = 1;
    if (IsGoingOut()) {
        Delay::CallIn({this, [this] { Effects::Play(GetObject().Position()); }}, untilPuff);
        StartRoutine(legAnimations, PlayGoAnimations());
    } else {
        StartRoutine(legAnimations, PlayGoBackAnimations());
    }
}

// The base's preparation isn't run. The way home starts after one frame, while the way out waits
// for the loading to end.
Routine DeliveryWagon::StartPathPrepareRoutine(SharedPath) {
    if (!IsGoingOut()) {
        co_await NextFrame();
        co_return;
    }
    Play(animStartWagon, animTakeHorse);
    co_await WaitForAnimationEnd(wagonAnimator);
    Effects::Play(GetObject().Position());
}

Routine DeliveryWagon::PlayGoAnimations() {
    constexpr float roundsOfWalk = 3;
    co_await WaitForAnimationEnd(wagonAnimator);
    Play(animMoveOutWagon, animGoHorse);
    // The animator needs a frame to enter the new state; before that, RestOfState would measure
    // the old one.
    co_await NextFrame();
    co_await Seconds(roundsOfWalk * RestOfState());
    Play(animRunOutWagon, animRunHorse);
}

Routine DeliveryWagon::PlayGoBackAnimations() {
    constexpr float roundsOfRun = 5;
    co_await NextFrame();
    Play(animRunInWagon, animRunHorse);
    co_await NextFrame();
    // A run of 0.8 seconds that has just begun gives about 4 seconds of running before the wagon
    // slows to a walk.
    co_await Seconds(roundsOfRun * RestOfState());
    Play(animMoveInWagon, animGoHorse);
}

void DeliveryWagon::OnMove(SceneObject&, Vector3, Vector3 current, Quaternion) {
    groundShadows.Follow(current.y, true);
}

void DeliveryWagon::OnAway() {
    Vehicle::OnAway();
    if (wagonAnimator) wagonAnimator->Play(animMoveOutWagon.Hash());
}

void DeliveryWagon::OnReturn() {
    // A leg routine still waiting would later start a walk or run on the standing wagon, so it is
    // stopped first.
    legAnimations.Stop();
    Vehicle::OnReturn();
    SetStayAnim();
}
