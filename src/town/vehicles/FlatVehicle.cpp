#include "town/vehicles/FlatVehicle.h"

#include "engine/anim/Animator.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SortingGroup.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "town/units/UnitAppearance2DCar.h"

FIELDS(FlatVehicle, appearance, shadow, mount, flanks, steering, leans, turnsAlongPath, fullSpeed)

static Vector3 LevelHeading(Vector3 way) { return Normalized({way.x, 0, way.z}); }

// The point of a path at a share of the way as it is driven.
static Vector3 DrivenTo(const Vehicle::PathData& data, float share) {
    return data.GetAtPos(data.IsReversed ? 1 - share : share);
}

void FlatVehicle::PathBegin(const Vehicle::PathData& data) {
    turnedAt = DrivenTo(data, 0);
    TurnAlong(DrivenTo(data, 0.01f) - turnedAt);
}

void FlatVehicle::PathDone(const Vehicle::PathData& data) { TurnAlong(DrivenTo(data, 1) - DrivenTo(data, 0.99f)); }

// By the curve, not by the object's own steps: those are a leap when a path begins somewhere else.
void FlatVehicle::OnMove(SceneObject*, Vector3, Vector3 current, Quaternion) {
    constexpr float leastStep = 0.02f;
    if (glm::distance(current, turnedAt) >= leastStep) TurnAlong(current - std::exchange(turnedAt, current));
}

void FlatVehicle::TurnAlong(Vector3 way) {
    Vector3 heading = LevelHeading(way);
    if (turnsAlongPath && heading != Vector3()) GetObject().SetRotation(LookRotation(heading));
}

void FlatVehicle::OnLateFrame() {
    constexpr float standingSpeed = 0.05f, smoothingSeconds = 0.1f, clipFrameRate = 60;
    // Three degrees: a heading that runs along the border of two views must not flicker between them.
    constexpr float sameHeading = 0.9986f;
    if (!appearance || !appearance->IsAnimatorReady()) return shown.reset();

    Vector3 place = GetObject().Position(), heading = LevelHeading(GetObject().Forward());
    bool isFirst = !shown;
    if (isFirst) shown = Shown{place, heading};
    if (heading != Vector3() && glm::dot(heading, shown->heading) < sameHeading) shown->heading = heading;

    // Smoothed, since not every frame holds a step of a steered vehicle.
    bool drove = shown->speed > standingSpeed;
    float moved = glm::distance(std::exchange(shown->place, place), place);
    if (float seconds = Clock::Delta(); seconds > 0)
        shown->speed = Lerp(shown->speed, std::min(moved / seconds, fullSpeed), seconds / smoothingSeconds);

    Vector3 origin = appearance->GetObject().Position();
    bool wasDown = appearance->IsDown;
    appearance->TurnToward(origin + shown->heading);
    bool viewChanged = isFirst || wasDown != appearance->IsDown;
    if (shown->speed > standingSpeed)
        appearance->OnMove(origin + shown->heading * (shown->speed / clipFrameRate), fullSpeed);
    else if (drove || viewChanged) appearance->OnStop();
    // The mirror shows in this frame, so the other picture must too.
    if (viewChanged) appearance->Animator->Update(0);
    if (shadow) LayShadow();

    float lean = leans ? Lean() : 0;
    if (SceneObject* picture = appearance->ScalingNode; leans && picture) picture->SetLocalEuler({0, 0, lean});
    if (mount) TurnMount(lean);
    Steer();
    // What flies is seen over the roofs that it passes.
    constexpr float flyingHeight = 0.6f;
    if (SortingGroup* drawn = SortingGroup::Around(&appearance->GetObject()))
        drawn->SetSortingOrder(place.y > flyingHeight ? 1 : 0);
}

// Degrees, to the left on the screen.
float FlatVehicle::Lean() const {
    const Camera* camera = Camera::Main();
    if (!camera) return 0;
    const SceneObject& eye = camera->GetObject();
    Vector3 up = GetObject().Up();
    return std::round(glm::degrees(std::atan2(-glm::dot(up, eye.Right()), glm::dot(up, eye.Up()))) * 4) / 4;
}

void FlatVehicle::TurnMount(float lean) {
    const bool isDown = appearance->IsDown, isMirrored = appearance->Reverted();
    Vector3 way = isMirrored ? AxisForward : AxisRight;
    Quaternion turned = LookRotation(isDown ? -way : way);
    if (const Camera* camera = Camera::Main(); camera && lean != 0) {
        Quaternion view = camera->GetObject().Rotation();
        turned = view * FromEuler({0, 0, lean}) * glm::inverse(view) * turned;
    }
    const float sameness = std::abs(glm::dot(mount->Rotation(), turned));
    if (sameness < 0.999999f) mount->SetRotation(turned);
    // Steered wheels would be taken along to where the other view shows only their edge.
    const bool isOtherView = sameness < 0.9f;
    // The side that faces the camera is the left one of these two views, and the right one of the others.
    const bool isLeftNear = isDown != isMirrored;
    for (Renderer* flank : flanks) {
        if (!flank) continue;
        if (isOtherView) flank->GetObject().SetLocalRotation({});
        const bool isLeft = mount->ToLocal(flank->GetObject().Position()).x < 0;
        flank->SetSortingOrder(isLeft == isLeftNear ? 2 : -1);
    }
}

// No farther than a wheel can still be seen as round.
void FlatVehicle::Steer() {
    constexpr float mostDegrees = 32, leastDegrees = 0.5f;
    const Quaternion toVehicle = glm::inverse(GetObject().Rotation());
    for (size_t i = 0; i < std::min(steering.size(), flanks.size()); ++i) {
        if (!steering[i] || !flanks[i]) continue;
        SceneObject& shown = flanks[i]->GetObject();
        const Vector3 way = toVehicle * steering[i]->Forward();
        const float angle = Clamp(glm::degrees(std::atan2(way.x, way.z)), -mostDegrees, mostDegrees);
        if (std::abs(DeltaAngle(ToEuler(shown.LocalRotation()).y, angle)) > leastDegrees)
            shown.SetLocalRotation(FromEuler({0, angle, 0}));
    }
}

void FlatVehicle::LayShadow() {
    Quaternion lying = FromEuler({90, appearance->Reverted() ? 0 : 90, 0});
    // Turning it anew would count as a move, and a parked vehicle would be drawn again in every frame.
    if (std::abs(glm::dot(shadow->Rotation(), lying)) < 0.99999f) shadow->SetRotation(lying);
    Vector3 below = GetObject().Position() * Vector3(1, 0, 1);
    if (!SamePosition(shadow->Position(), below)) shadow->SetPosition(below);
}
