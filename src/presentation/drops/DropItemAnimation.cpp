/*
 * Throws an item's picture up, lets it bounce on the ground and bursts it into pieces that fly on.
 * Play sets place, size and picture at once and starts Run, which awaits Hop, shrinks the picture
 * and asks DropAnimator for one more effect per piece. Those effects start from this object, so it
 * is put away only after the last.
 */
#include "presentation/drops/DropItemAnimation.h"

#include "camera/GameCamera.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Random.h"
#include "presentation/behaviours/Billboard.h"
#include "presentation/effects/AudioController.h"
#include "presentation/effects/Effects.h"
#include "presentation/tweens/TweenScaleMulti.h"
#include "state/items/ItemData.h"
#include "ui/spaces/GUISpaces.h"

FIELDS(DropItemAnimation, Image, fixedSize, defaultItemSize, countScaleDivider)

namespace {

constexpr float StageSeconds = 0.3f, StreamSeconds = 0.2f, MostRoll = 15, MostSideSpeed = 1.3f, Rest = 0.01f;
constexpr int MostStreams = 5;
constexpr Vector3 Gravity{0, -8, 0}, BounceFriction{0.8f, -0.2f, 0.8f};
constexpr Vector3 Appear[] = {{0, 0, 0}, {1.3f, 1.3f, 1}, {1, 1, 1}};
constexpr Vector3 Squash[] = {{1, 1, 1}, {1.1f, 0.8f, 1}, {0.95f, 1.1f, 1}, {1, 1, 1}};
constexpr Vector3 Vanish[] = {{1, 1, 1}, {1.1f, 1.1f, 1}, {1, 1, 1}, {0, 0, 0}};

float EitherWay(float most) { return Random::Range(-most, most); }

// A point of the screen becomes one high in the air, from where the picture would fall out of sight.
void MoveToGroundBehind(SceneObject& object) {
    const Camera* camera = GameCamera::GetCamera();
    const Vector3 view = camera ? camera->GetObject().Forward() : Vector3();
    // Slides along the view to height 0: from height 10 with a view.y of -0.5 it moves 20 views,
    // and 10 - 20 * 0.5 = 0. Without a camera, or with a level or rising view, the place stays.
    if (view.y < 0) object.SetPosition(object.Position() - view * (object.Position().y / view.y));
}

}

void DropItemAnimation::Play(ItemData* kind, double count, DisplayType, SceneObject* start, SceneObject*,
                             ResourceIndicator*) {
    if (!kind) return Despawn();
    const double amount = std::abs(count);
    // With a divider of 10, an amount of 5 gives 0.7, 15 gives 1.5 and 50 gives 2.
    const double factor = fixedSize || amount <= 1 ? 1 : std::clamp(amount / countScaleDivider, 0.7, 2.0);
    SceneObject& object = GetObject();
    if (GUISpaces::GetSpace(start) != CoordSpace::WorldSpace) MoveToGroundBehind(object);
    object.SetLocalScale(Vector3(defaultItemSize * float(factor)));
    Billboard::ApplyBillboardRotation(object, GameCamera::GetCamera(), {.nullifyZ = true});
    object.Rotate({0, 0, EitherWay(MostRoll)});
    if (Image) Image->SetSprite(kind->IconDrop());
    StartRoutine(Run(kind->id, amount));
}

Routine DropItemAnimation::Run(int itemId, double amount) {
    // Read before Hop, whose first tween begins at scale zero.
    const Vector3 baseScale = GetObject().LocalScale();
    co_await Hop(baseScale);
    co_await NextFrame();
    TweenScaleMulti::Begin(GetObject(), StageSeconds, baseScale, Vanish);
    co_await Seconds(StageSeconds);

    AudioController::Play("pop");
    Effects::Play(GetObject().Position(), "Puff");
    // An amount of 20 gives 5 pieces of 4, and 3.5 gives 3 of about 1.17. An amount of 0.5 still
    // gives one piece, counted as 1.
    const int parts = std::clamp(FloorTo(amount), 1, MostStreams);
    for (int part = 0; part < parts; ++part) {
        DropAnimator::PlayParticleEffect(itemId, std::max(1.0, amount / parts), &GetObject(), DisplayType::Normal);
        co_await Seconds(StreamSeconds);
    }
    Despawn();
}

Routine DropItemAnimation::Hop(Vector3 baseScale) {
    SceneObject& object = GetObject();
    const float life = Random::Range(1.5f, 2.5f);
    Vector3 speed{EitherWay(MostSideSpeed), Random::Range(3.f, 6.f), EitherWay(MostSideSpeed)};
    const Vector3 angleSpeed{0, 0, EitherWay(MostRoll)};
    // The square of the first speed, at least 9 because the upward part is at least 3, so the
    // division below is sound.
    const float baseSpeed = glm::dot(speed, speed), floorLevel = std::min(object.Position().y, 0.f);
    TweenScaleMulti::Begin(object, StageSeconds, baseScale, Appear);

    for (float time = 0; time < life;) {
        const float dt = Clock::Delta();
        Vector3 position = object.LocalPosition() + speed * dt;
        // The spin follows the square of the speed: at half the first speed it turns a quarter as
        // fast.
        object.Rotate(angleSpeed * (dt * glm::dot(speed, speed) / baseSpeed));
        speed += Gravity * dt;
        // The speed test keeps a picture that is already rising from bouncing again while it is
        // still below the floor.
        if (position.y <= floorLevel && speed.y < -Rest) {
            TweenScaleMulti::Begin(object, StageSeconds, baseScale, Squash);
            position.y = floorLevel - Rest;
            speed *= BounceFriction;
        }
        object.SetLocalPosition(position);
        time += dt;
        co_await NextFrame();
    }
}
