/*
 * Runs a routine that keeps feeding random values to the animator on its own object. Disabling
 * stops the routine, and a later enable starts a new one.
 */
#include "presentation/animators/RandomAnimator.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"

FIELDS(RandomAnimator, triggerInterval)

static constexpr std::string_view RandomParameter = "random", SwitchTrigger = "switch";

void RandomAnimator::OnEnable() {
    // The animator is still unset before Begin has run, so the first enable leaves the start to
    // OnStart.
    if (animator) Begin();
}

void RandomAnimator::Begin() {
    animator = GetComponent<Animator>();
    if (animator) StartRoutine(switcher, Randomize());
}

Routine RandomAnimator::Randomize() {
    animator->SetFloat(RandomParameter, Random::Value());
    // With an interval of 2 the first wait is 2 to 4 seconds and later ones are 1.7 to 2.3, so
    // objects enabled together drift apart.
    co_await Seconds(triggerInterval * Random::Range(1.f, 2.f));
    while (animator) {
        animator->SetFloat(RandomParameter, Random::Value());
        if (animator->HasParameter(SwitchTrigger)) animator->SetTrigger(SwitchTrigger);
        co_await Seconds(triggerInterval * Random::Range(0.85f, 1.15f));
    }
}
