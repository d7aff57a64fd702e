/*
 * Makes an object pop in and then hop at random intervals. A hop is a chain of awaited routines: a
 * squash on the ground, a flight along a sine arc while stretching, and a wobble on landing, all
 * around one base scale. The static routines can also hop an object that has no such component,
 * once or in a loop.
 */
#include "presentation/appearance/AnimJumping.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Random.h"
#include "presentation/tweens/TweenScaleMulti.h"

FIELDS(AnimJumping, JumpHeight, JumpInLocalSpace)

namespace {

// Squash ends at the size where Stretch begins, so the takeoff shows no break in scale.
constexpr Vector3 Squash[] = {{1, 1, 1}, {1.05f, 0.95f, 1.05f}};
constexpr Vector3 Stretch[] = {{1.05f, 0.95f, 1.05f}, {0.9f, 1.15f, 0.9f}, {0.95f, 1.1f, 0.95f}};
constexpr Vector3 Landing[] = {{1.05f, 0.95f, 1.05f}, {1.09f, 0.88f, 1.09f}, {0.98f, 1.05f, 0.98f}, {1, 1, 1}};
constexpr float FlightsPerSecond = 1.5f;

Routine Deform(Ref<SceneObject> object, float time, Vector3 base, ScaleStages stages) {
    // A missing object gives no tween, and the wait then ends at once.
    Ref<UITweener> tween = object ? TweenScaleMulti::Begin(*object, time, base, stages) : nullptr;
    while (tween && tween->IsEnabled()) co_await NextFrame();
}

Routine Fly(Ref<SceneObject> object, Vector3 offset, Vector3 base) {
    if (!object) co_return;
    TweenScaleMulti::Begin(*object, 0.3f, base, Stretch);
    const Vector3 ground = object->LocalPosition();
    // This belongs to the coroutine's frame, so it runs on a normal end as well as on a stop. The
    // last step of the arc seldom falls exactly on the ground, and this removes the remainder.
    Finally land([object, ground] {
        if (object) object->SetLocalPosition(ground);
    });
    for (float t = 0; t <= 1 && object; co_await NextFrame()) {
        // The sine is 0 at the start, 1 at t = 0.5 and 0 again at t = 1. As t grows by 1.5 a
        // second, a flight lasts about 0.67 seconds.
        object->SetLocalPosition(ground + offset * std::sin(std::numbers::pi_v<float> * t));
        t += Clock::Delta() * FlightsPerSecond;
    }
}

}

Routine AnimJumping::JumpAnimation(Ref<SceneObject> object, Vector3 jumpOffset, bool isLooped,
                                   std::optional<Vector3> baseScale) {
    // The random wait keeps objects that are shown together from hopping in step.
    co_await Seconds(Random::Range(0.1f, 2.f));
    while (object) {
        // Taken once and then kept, so every hop of a loop scales around the same size.
        if (!baseScale) baseScale = StageTween::RestScale(*object);
        co_await Deform(object, 0.15f, *baseScale, Squash);
        co_await Fly(object, jumpOffset, *baseScale);
        co_await Deform(object, 0.6f, *baseScale, Landing);
        if (!isLooped) break;
        co_await Seconds(Random::Range(1.f, 4.f));
    }
}

Routine AnimJumping::JumpAnimation(Ref<SceneObject> object, float height, bool isLooped,
                                   std::optional<Vector3> baseScale) {
    return JumpAnimation(object, AxisUp * height, isLooped, baseScale);
}

void AnimJumping::OnEnable() {
    SceneObject& body = Target();
    // Hiding may have cut a tween short, so the size noted on waking is put back before the pop
    // begins.
    body.SetLocalScale(baseScale);
    PopOnEnable::OnEnable();
    StartRoutine(jumping, JumpAnimation(&body, (JumpInLocalSpace ? body.Up() : AxisUp) * JumpHeight, true, baseScale));
}
