/*
 * Picks the targets that are to go, then destroys them at once or after an animation. The
 * animation is led by a routine on the player's object, which starts one squash after another on
 * the step and destroys them all together at the end. The step completes right away unless it has
 * to wait for that routine.
 */
#include "game_steps/entities/TutorialActionDestroy.h"

#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"
#include "presentation/effects/Effects.h"
#include "presentation/tweens/TweenScaleMulti.h"
#include "state/entities/EntityBase.h"
#include "state/player/Player.h"

FIELDS(TutorialActionDestroy, FirstTargetOnly, UseAnimation, WaitForAnimation, UsePuffEffect)
CONSTANTS(TutorialActionDestroy, Name)

static constexpr float SquashTime = 0.5f, TimeBetween = 0.1f, TimeAfterLast = 0.4f;

// Whatever has a Frame belongs to the interface and is not destroyed.
static bool IsInWorld(const SceneObject* object) { return object && !object->GetComponent<Frame>(); }

TutorialActionDestroy::Doomed TutorialActionDestroy::Choose() {
    Doomed doomed;
    std::ranges::copy_if(Targets(), std::back_inserter(doomed.entities), &Ref<EntityBase>::Get);
    // One living entity is enough to leave the scene objects alone.
    if (FirstTargetOnly && !doomed.entities.empty()) return {{doomed.entities.front()}, {}};
    std::ranges::copy_if(UITargets(), std::back_inserter(doomed.objects), &IsInWorld);
    if (FirstTargetOnly && !doomed.objects.empty()) return {{}, {doomed.objects.front()}};
    return doomed;
}

UITargetList TutorialActionDestroy::Doomed::Animated() const {
    UITargetList found;
    // An entity without a view has nothing to squash, but Destroy still removes it.
    for (const EntityBase* entity : entities)
        if (entity && entity->ViewObject()) found.push_back(entity->ViewGameObject());
    found.insert(found.end(), objects.begin(), objects.end());
    return found;
}

void TutorialActionDestroy::Doomed::Destroy() const {
    for (EntityBase* entity : entities)
        if (entity) Guarded(entity, [&] { entity->Destroy(); });
    for (SceneObject* object : objects) Engine::Destroy(object);
}

void TutorialActionDestroy::Begin() {
    Doomed doomed = Choose();
    // The turn goes along so that the routine can tell whether the step is still in the turn that
    // started it.
    if (UseAnimation) Player::Current()->StartRoutine(DestroyAnimated(std::move(doomed), this, &ThisTurn()));
    else doomed.Destroy();
    if (!UseAnimation || !WaitForAnimation) Complete();
}

// It runs on the player's object, and ends although the script has gone.
Routine TutorialActionDestroy::DestroyAnimated(Doomed doomed, Ref<TutorialActionDestroy> step, Ref<const Object> turn) {
    const UITargetList animated = doomed.Animated();
    co_await NextFrame();
    for (SceneObject* object : animated) {
        // When the step has gone, the squashes are left out, but the waiting and the destruction
        // go on.
        if (step) step->StartRoutine(Squash(object, step->UsePuffEffect));
        co_await Seconds(TimeBetween);
    }
    // After the last start 0.1 + 0.4 = 0.5 seconds pass, which is as long as one squash takes.
    // Changing one of the three times means checking the others.
    co_await Seconds(TimeAfterLast);
    doomed.Destroy();
    if (step && turn) step->Complete();
}

Routine TutorialActionDestroy::Squash(Ref<SceneObject> object, bool withPuff) {
    co_await NextFrame();
    if (!object) co_return;
    // Noted beforehand, because the object may be destroyed by the time the puff is played.
    const Vector3 place = object->Position();
    // A mirrored object stays mirrored.
    TweenScaleMulti::Begin(*object, SquashTime, Vector3(1),
                           {glm::abs(object->LocalScale()),
                            {1, 1, 1},
                            {1.2f, 0.9f, 1.2f},
                            {1.15f, 0.95f, 1.15f},
                            {1.1f, 1.1f, 1.1f},
                            {1, 1, 1},
                            {0, 0, 0}});
    if (!withPuff) co_return;
    co_await Seconds(SquashTime);
    Effects::Play(place);
}
