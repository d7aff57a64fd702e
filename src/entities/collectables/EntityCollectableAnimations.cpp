/*
 * Answers OnCollectAnimation with a routine that puts a copy of the matching tool template in
 * front of the collected thing. A template with its own EntityCollectableAnimation plays itself;
 * for others Work pulses the view, waits for the animator and removes the tool. The collect waits
 * for this routine, so its length decides when the drop is seen. The component answers from OnWake
 * until OnDestroy.
 */
#include "entities/collectables/EntityCollectableAnimations.h"

#include "camera/GroundGeometry.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "entities/collectables/EntityCollectable.h"
#include "entities/collectables/TapBlock.h"
#include "presentation/tweens/TweenScaleMulti.h"
#include "state/items/ItemData.h"

FIELDS(EntityCollectableAnimation)
FIELDS(EntityCollectableAnimations::ItemAnimation, Data, Prefab)
FIELDS(EntityCollectableAnimations, Animations)

namespace {

// PulseSeconds is also the least time for a tool with an animator; one without works for
// StillToolSeconds.
constexpr float PulseSeconds = 3, StillToolSeconds = 5;

Vector3 JustBefore(Vector3 place) {
    constexpr float distance = 0.25f;
    const Camera* camera = GroundGeometry::GetCamera();
    // Moves the place a quarter unit towards the camera, so that the tool isn't hidden in the view
    // it works on.
    return camera ? place - distance * camera->GetObject().Forward() : place;
}

void Pulse(SceneObject& view) {
    constexpr Vector3 rest(1), hit(0.95f);
    // Five dips to 95 percent that end at rest, so the view keeps its size.
    TweenScaleMulti::Begin(view, PulseSeconds, view.LocalScale(),
                           {rest, hit, rest, hit, rest, hit, rest, hit, rest, hit, rest});
}

// Without a view there is nothing to work on: the tool would be seen on the farm that is shown instead.
Routine Work(Ref<SceneObject> tool, Ref<SceneObject> view) {
    constexpr float shrinkSeconds = 0.4f, removalSeconds = 0.45f;
    Ref<SceneObject> unfinished = tool;
    // Destroys the tool on each early exit. Once the closing tween takes over, unfinished is
    // cleared and the delayed Destroy does it.
    Finally cutShort([&] { Destroy(unfinished); });
    if (!view) co_return;
    Pulse(*view);

    float seconds = StillToolSeconds;
    if (Ref<Animator> animator = tool->GetComponentBelow<Animator>()) {
        // The animator gets a frame to enter its state before its length is read, and may be gone
        // afterwards.
        co_await NextFrame();
        const AnimatorStateInfo state = animator ? animator->CurrentState() : AnimatorStateInfo();
        // Waits for what is left of the state: 6 seconds at 0.1 leave 5.4, while 2 seconds at 0.1
        // leave 1.8 and are raised to 3.
        seconds = std::max(PulseSeconds, state.length * (1 - state.normalizedTime));
    }
    // Ends early when the view goes, and the tool is then removed without shrinking.
    for (const double end = Clock::Now() + seconds; view && Clock::Now() < end;) co_await NextFrame();
    if (!view || !tool) co_return;

    unfinished = nullptr;
    TweenScaleMulti::Begin(*tool, shrinkSeconds, tool->LocalScale(), {Vector3(1), Vector3(0)});
    // Slightly later than the tween's end, so the tool has shrunk away before it is removed.
    Destroy(tool, removalSeconds);
}

}

void EntityCollectableAnimations::OnWake() {
    EntityCollectable::OnCollectAnimation.AddOnce<&EntityCollectableAnimations::OnCollect>(this);
}

void EntityCollectableAnimations::OnDestroy() {
    // The hook is static and outlives this component, so it must not keep calling it.
    EntityCollectable::OnCollectAnimation.Remove<&EntityCollectableAnimations::OnCollect>(this);
}

std::optional<Routine> EntityCollectableAnimations::OnCollect(EntityCollectable& collectable) {
    // The first match wins. An entry without Data serves things that need no tool.
    for (const ItemAnimation& entry : Animations)
        if (entry.Prefab && entry.Data == collectable.ItemRequired()) return Animation(&collectable, entry.Prefab);
    return std::nullopt;
}

Routine EntityCollectableAnimations::Animation(Ref<EntityCollectable> owner, Ref<SceneObject> prefab) {
    // The entity may be gone by the time the routine runs.
    if (!owner) co_return;
    SceneObject& tool = Instantiate(*prefab, JustBefore(owner->ViewObjectWorldPosition()), prefab->LocalRotation());
    tool.SetActive(true);
    // Lives as long as the routine, so taps are blocked until the tool is done.
    TapBlock block(*owner, *this, UINT8_MAX);
    if (auto* own = tool.GetComponent<EntityCollectableAnimation>())
        co_await StartRoutine(own->PlayAnimation(owner->ViewGameObject()));
    else co_await Work(&tool, owner->ViewGameObject());
}
