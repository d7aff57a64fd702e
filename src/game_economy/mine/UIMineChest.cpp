/*
 * Plays the collecting of a chest in three steps that wait for each other: it opens, a second view
 * of the same ore flies to the counter, and the emptied chest shrinks and destroys itself.
 */
#include "game_economy/mine/UIMineChest.h"

#include "engine/anim/Animator.h"
#include "engine/anim/Easing.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "ui/counters/ResourceIndicator.h"

FIELDS(UIMineChest, Anim, InsidesPrefab)

Routine UIMineChest::PlayGatherAnimator(Ref<ResourceIndicator> counter) {
    Anim->Play("open");
    co_await WaitForAnimationEnd(Anim);

    UIMineItem& insides = Instantiate(*InsidesPrefab, GetObject().Parent());
    insides.GetObject().SetPosition(GetObject().Position());
    insides.GetObject().SetActive(true);
    insides.Init(Target());
    // The counter may have gone while the chest opened; then the insides stay where they are.
    if (counter) co_await insides.PlayGather(*counter);

    const Vector3 scale = GetObject().LocalScale();
    for (float share = 0; share < 1; co_await NextFrame()) {
        share = std::min(1.f, share + Clock::Delta());
        GetObject().SetLocalScale(scale * Ease(EaseType::EaseInOutCirc, 1.f, 0, share));
    }
    Destroy(&GetObject());
}
