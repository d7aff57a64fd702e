/*
 * Animates one present. The lid hops in a routine of its own beside the base class's animation,
 * until OpenUp stops both, squashes the body and throws a copy of the lid. The places noted on
 * waking are what each new start returns to, so an interrupted hop leaves no offset.
 */
#include "seasonal/tree/ChristmasTreePresent.h"

#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "presentation/behaviours/ObjectParticle.h"
#include "presentation/tweens/TweenScaleMulti.h"

FIELDS(ChristmasTreePresent, Top)

void ChristmasTreePresent::OnWake() {
    AnimJumping::OnWake();
    bodyPlace = Target().LocalPosition();
    topPlace = Top->LocalPosition();
    topScale = Top->LocalScale();
}

void ChristmasTreePresent::OnEnable() {
    constexpr float lidShare = 0.3f;
    // Rest stops all routines, so it has to come before the hops are started.
    Rest();
    AnimJumping::OnEnable();
    // With a JumpHeight of 1, the lid's own hop is 0.3 high.
    StartRoutine(JumpAnimation(Top, AxisUp * (JumpHeight * lidShare), true, topScale));
}

void ChristmasTreePresent::Rest() {
    StopAllRoutines();
    Target().SetLocalPosition(bodyPlace);
    Target().SetLocalScale(baseScale);
    Top->SetLocalPosition(topPlace);
    Top->SetActive(true);
}

RoutineHandle ChristmasTreePresent::OpenUp() {
    if (!IsActiveAndEnabled()) return {};
    Rest();
    return StartRoutine(Opening());
}

Routine ChristmasTreePresent::Opening() {
    constexpr Vector3 squash[] = {{1, 1, 1}, {1.1f, 0.75f, 1.1f}};
    constexpr Vector3 burst[] = {{1.1f, 0.85f, 1.1f}, {0.95f, 1.1f, 0.95f}, {1, 1, 1}};
    Ref<UITweener> tween = TweenScaleMulti::Begin(Target(), 0.4f, baseScale, squash);
    while (tween && tween->IsEnabled()) co_await NextFrame();
    TweenScaleMulti::Begin(Target(), 0.1f, baseScale, burst);
    ThrowLid();
}

void ChristmasTreePresent::ThrowLid() {
    // It keeps its turn to the camera: it is a flat picture.
    SceneObject& lid = Instantiate(*Top, Top->Position(), Top->Rotation());
    lid.SetLocalScale(Vector3(1));
    auto& flight = lid.AddComponent<ObjectParticle>();
    flight.UseBounce = true;
    flight.Life = Random::Range(1.3f, 2.f);
    flight.AngleSpeed = {0, 0, Random::Range(-270.f, 270.f)};
    flight.Speed = {Random::Range(-2.f, 2.f), 6, Random::Range(-2.f, 2.f)};
    flight.Gravity = {0, -9.81f, 0};
    // The real lid is only hidden; Rest shows it again.
    Top->SetActive(false);
}
