/*
 * Plays a random idle state every few seconds while the object waits, and on a tap holds back the
 * base class's leaving for DestroyTimeout seconds so that the click animation can be seen. The
 * idle routine starts each time the object is enabled, and ends when it is disabled or collected.
 */
#include "tourists/clickers/ClickerObjectAnimated.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"

FIELDS(ClickerObjectAnimated, AnimationChangeTimer, DestroyTimeout, SpawnAnims, IdleAnims, ClickAnims, animationMachine)

void ClickerObjectAnimated::Reset() {
    Base::Reset();
    animationMachine = GetObject().GetComponentBelow<Animator>();
}

void ClickerObjectAnimated::OnObjectCreated() {
    Base::OnObjectCreated();
    if (!animationMachine) animationMachine = GetObject().GetComponentBelow<Animator>();
}

void ClickerObjectAnimated::OnInit() {
    Base::OnInit();
    if (animationMachine && !SpawnAnims.empty()) animationMachine->Play(SpawnAnims);
}

void ClickerObjectAnimated::OnCollected() {
    // Needed already here: the base collect comes only after DestroyTimeout, and a second tap in
    // between must not count.
    StopTakingTaps();
    StopAllRoutines();
    // With no animator there is nothing to wait for, so it leaves at once.
    if (!animationMachine) return Base::OnCollected();
    PlayOneOf(ClickAnims);
    CallTimeout([this] { Base::OnCollected(); }, DestroyTimeout);
}

void ClickerObjectAnimated::OnObjectEnabled() {
    Base::OnObjectEnabled();
    if (!IdleAnims.empty()) StartRoutine(Idle());
}

void ClickerObjectAnimated::OnObjectDisabled() {
    Base::OnObjectDisabled();
    StopAllRoutines();
}

Routine ClickerObjectAnimated::Idle() {
    co_await NextFrame();
    while (true) {
        co_await Seconds(AnimationChangeTimer.GetRandom());
        PlayOneOf(IdleAnims);
    }
}

void ClickerObjectAnimated::PlayOneOf(const std::vector<std::string>& states) {
    if (animationMachine && !states.empty()) animationMachine->Play(states[Random::Range(0, int(states.size()))]);
}
