/*
 * Turns a scroll point on the ground into the place of the camera's object, as the sum of
 * scrollOffset, cameraOffset and shakeOffset. OnWake measures cameraOffset once from the pose the
 * scene gives; scrolling and shaking afterwards change only their own term, and the picture moves
 * when Place next adds the three up. Both shakes share one routine handle and one offset, so a new
 * shake replaces the one before it.
 */
#include "camera/CameraRig.h"

#include "engine/anim/Noise.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Random.h"
#include "engine/system/Screen.h"
#include "presentation/behaviours/MonoBase.h"

FIELDS(CameraRig, audioListener, mapBorders, borderMod, scrollSpeed, startingPosition)

void CameraRig::OnWake() {
    SceneObject& object = GetObject();
    Camera* camera = object.GetComponentBelow<Camera>();
    if (!camera) throw std::logic_error("The game's camera has no Camera part");
    SetWorldCamera(*camera);

    Vector3 angles = glm::radians(object.LocalEuler());
    // Moving along the view until the height is zero costs cos(yaw) / tan(pitch) on the ground. A
    // pitch of 30 and a yaw of 45 degrees give 0.707 / 0.577 = 1.22, so a shift of one unit up
    // becomes 1.22 along x and z, and the -1 cancels its height. The pitch must not be zero.
    float alongView = std::cos(angles.y) / std::tan(angles.x);
    scrollMod = {alongView, -1, alongView};

    // Has to be measured before the object moves below: it is the way from the ground in the
    // middle of the screen to the camera.
    cameraOffset = object.Position() - PointViewport2World({0.5f, 0.5f});
    scrollOffset = startingPosition;
    object.SetPosition(scrollOffset + cameraOffset);
    routines = &object.AddComponent<MonoBase>();

    if (mapBorders) {
        SceneObject& borders = mapBorders->GetObject();
        // The object moves to the box's middle and the centre becomes zero, so the box stays where
        // it was. WithinBorders needs this, since it clamps evenly to both sides of the object's
        // origin.
        borders.SetPosition(borders.ToWorld(std::exchange(mapBorders->center, {})));
    }
}

void CameraRig::Place(float zoom) {
    // The clamped point is stored, so scrolling beyond a border doesn't pile up and have to be
    // undone on the way back.
    scrollOffset = WithinBorders(scrollOffset, zoom);
    GetObject().SetPosition(scrollOffset + cameraOffset + shakeOffset);
    if (audioListener) audioListener->SetPosition(scrollOffset);
}

Vector3 CameraRig::WithinBorders(Vector3 point, float zoom) const {
    if (!mapBorders) return point;
    const SceneObject& borders = mapBorders->GetObject();
    // A box 100 wide with a margin of -15 lets the point go 50 + 15 = 65 from the middle. A margin
    // wider than half the box would turn the limits around, so zero pins the point to the middle
    // instead.
    Vector3 reach = glm::max(mapBorders->size * 0.5f - Lerp(borderMod.x, borderMod.y, zoom), 0.f);
    reach.y = 0;
    Vector3 local = borders.ToLocal(point), inside = glm::clamp(local, -reach, reach);
    // The way there and back rounds, and would never let the picture rest.
    return SamePosition(local, inside) ? point : borders.ToWorld(inside);
}

void CameraRig::DoScreenBorderScroll(float area, float speed) {
    Vector2 fromCentre = Input::PointerPosition() / Vector2(Screen::Size()) - 0.5f;
    // With an area of 0.1 and a speed of 10, a pointer at 0.95 of the width is 0.45 from the
    // centre, 0.05 into the strip, and pushes at half strength. The speed sets how steeply the
    // push grows; scrollSpeed sets its top.
    Vector2 push = glm::clamp((glm::abs(fromCentre) - (0.5f - area)) * speed, 0.f, 1.f);
    Vector3 ahead = Normalized(GetObject().Forward() * Vector3(1, 0, 1));
    Vector3 direction = GetObject().Right() * push.x * Sign(fromCentre.x) + ahead * push.y * Sign(fromCentre.y);
    ScrollBy(direction * scrollSpeed * Clock::Delta());
}

void CameraRig::ShakeUniform(float force, float duration) {
    ShakeStop();
    routines->StartRoutine(shakeRoutine, Jolt(force, duration));
}

void CameraRig::ShakePerlin(float force, float duration) {
    ShakeStop();
    routines->StartRoutine(shakeRoutine, Sway(force, duration));
}

void CameraRig::ShakeStop() {
    shakeRoutine.Stop();
    // A stopped routine never gets to its own reset, and the camera would stay displaced.
    shakeOffset = {};
}

Routine CameraRig::Jolt(float force, float duration) {
    constexpr int stepsPerJolt = 3;
    for (double shakeEndTime = Clock::Now() + duration; Clock::Now() < shakeEndTime;) {
        float angle = Random::Range(0.f, glm::two_pi<float>());
        shakeOffset = Vector3(std::cos(angle), std::sin(angle), 0) * force;
        // Each direction is held for three physics steps, and the end is checked only between
        // jolts, so the last one may outlast the duration a little.
        for (int step = 0; step < stepsPerJolt; ++step) co_await NextPhysicsStep();
    }
    co_await NextPhysicsStep();
    shakeOffset = {};
}

Routine CameraRig::Sway(float force, float duration) {
    constexpr float width = 0.1f, atRest = 0.0316f;
    for (double shakeEndTime = Clock::Now() + duration; Clock::Now() < shakeEndTime;) {
        auto phase = float(Clock::Now() * force);
        // The force doesn't widen the sway: a noise of 0.8 gives (0.8 - 0.5) * 0.1 = 0.03 at
        // whatever force.
        Vector3 goal = Vector3(PerlinNoise(0, phase) - 0.5f, 0, PerlinNoise(phase, phase) - 0.5f) * width;
        shakeOffset = Lerp(shakeOffset, goal, Clock::Delta() * force);
        co_await NextFrame();
    }
    // Easing toward zero gets smaller by a share each frame and would not end by itself, so what
    // is left below atRest is dropped at once.
    while (glm::length(shakeOffset) > atRest) {
        shakeOffset = Lerp(shakeOffset, {}, Clock::Delta());
        co_await NextFrame();
    }
    shakeOffset = {};
}
