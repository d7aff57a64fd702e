/*
 * Plays a tool's strike as a temporary copy of its prefab in the window's effects layout. The
 * static routine makes and places the copy, settles the targets and waits a frame; the copy then
 * plays its animation, sets off a burst on each target and shrinks away, destroying itself at the
 * end.
 */
#include "game_economy/mine/UIMineToolAnimation.h"

#include "engine/anim/Animator.h"
#include "engine/anim/Easing.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "game_economy/mine/ToolLogic.h"
#include "game_economy/mine/UIMine.h"

FIELDS(UIMineToolAnimation, Anim, BlockDestructionEffect)

void UIMineToolAnimation::OnLoaded() {
    if (!Anim) Anim = GetObject().GetComponentBelow<Animator>(true);
}

void UIMineToolAnimation::OnDisable() {
    // Only a copy that has begun to play removes itself when it is disabled.
    if (isAnimated) Destroy(&GetObject());
}

Routine UIMineToolAnimation::PlayAnimation(Ref<UIMine> window, EntityMine::SharedTile target, Ref<Tool> tool,
                                           EntityMine::TileList targets) {
    const auto* original = tool && tool->ToolPrefab ? tool->ToolPrefab->GetComponent<UIMineToolAnimation>() : nullptr;
    if (!original) co_return;
    const Ref<UIMineToolAnimation> strike = &InstantiateInactive(*original, &window->EffectsLayout());
    strike->Owner = window;
    strike->GetObject().SetLocalPosition(window->GetGridPosition(target->X, target->Y));
    strike->GetObject().SetActive(true);
    // Asked before the first wait, so the targets are those of the moment the routine runs, not of
    // a later frame.
    if (targets.empty() && target->Owner)
        targets = tool->Logic().GetTargets(*target->Owner, target->X, target->YLocal());
    co_await NextFrame();
    // The copy may be gone after that frame.
    if (strike) co_await strike->PlayAnimation(std::move(targets));
}

Routine UIMineToolAnimation::PlayAnimation(EntityMine::TileList targets) {
    isAnimated = true;
    co_await WaitForAnimationEnd(Anim);
    if (BlockDestructionEffect) {
        for (const EntityMine::SharedTile& tile : targets) {
            if (!tile) continue;
            ParticleSystem& burst = InstantiateInactive(*BlockDestructionEffect, &Owner->EffectsLayout());
            burst.GetObject().SetLocalPosition(Owner->GetGridPosition(tile->X, tile->Y));
            burst.GetObject().SetActive(true);
            Destroy(&burst.GetObject(), burst.Duration());
        }
    }
    // Started on its own rather than awaited, so whoever waits for the strike isn't held up by the
    // shrinking.
    StartRoutine(DoDestroy());
}

Routine UIMineToolAnimation::DoDestroy() {
    constexpr float shrinksPerSecond = 3;
    const Vector3 scale = GetObject().LocalScale();
    // At 3 per second this takes a third of a second: with frames of 0.1 s the share goes 0.3,
    // 0.6, 0.9, and is then capped at 1, where the scale ends at zero.
    for (float share = 0; share < 1; co_await NextFrame()) {
        share = std::min(1.f, share + shrinksPerSecond * Clock::Delta());
        GetObject().SetLocalScale(scale * Ease(EaseType::EaseInOutCirc, 1.f, 0, share));
    }
    Destroy(&GetObject());
}
