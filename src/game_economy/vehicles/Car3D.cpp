/*
 * Drives a car over trips made of parts, one curve for each part, on top of Vehicle's movement.
 * Send or DriveHome picks the trip in CurrentTarget and the part in partIndex, and Set gives the
 * base that part's curve, speed and easing. OnAway and OnReturn step partIndex on to the next
 * part; when none is left, SetReturned resets the state for home. Init and Set need a trip that
 * has passed IsDrivable. OnMove smooths speedVector and lookVector, which turn the nose and the
 * wheels.
 */
#include "game_economy/vehicles/Car3D.h"

#include "core/text/StringUtils.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Strings.h"
#include "presentation/behaviours/BezierPath.h"

FIELDS(Car3D::ComplexPathPart, PathPoints, Backwards, CustomParams, CustomEasingFunction, CustomSpeed, NewCource)
FIELDS(Car3D::ComplexPath, Name, Parts, instantReturn, TurningPoint)
FIELDS(Car3D, Targets, PathDepart, PathArrive, FrontWheels, WheelParticles, Renderers, lookVectorOffset)

bool Car3D::ComplexPath::IsDrivable() const {
    // A trip without parts fails here too, so once this holds, Parts.front() exists.
    return TurningPoint >= 0 && TurningPoint < int(Parts.size()) &&
           std::ranges::all_of(Parts, [](const ComplexPathPart& part) { return part.PathPoints; });
}

void Car3D::ComplexPath::Init() {
    for (ComplexPathPart& part : Parts)
        if (!part.PathCurve || part.PathCurve->Path.empty())
            part.PathCurve = std::make_shared<PathData>(part.PathPoints->Nodes);
}

void Car3D::OnWake() {
    // Set overwrites SpeedNormal for each part, so the car's own speed is kept for GetPathSpeed.
    defaultSpeed = SpeedNormal;
    SetOrder(1);
    Vehicle::OnWake();
    DisableParticles();
    if (Targets.empty() || !std::ranges::all_of(Targets, &ComplexPath::IsDrivable))
        Log::Error("A trip needs parts with points, and a turning point among them: " + GetObject().Name(), this);
}

void Car3D::SetOrder(int order) {
    for (Renderer* renderer : Renderers)
        if (renderer) renderer->SetSortingOrder(order);
}

void Car3D::DisableParticles() {
    for (ParticleSystem* dust : WheelParticles)
        if (dust) dust->GetObject().SetActive(false);
    particleDisableRoutine = {};
}

// Trips

void Car3D::Send() {
    if (Available()) Send(std::string_view());
}

void Car3D::Send(std::string_view target) {
    if (Targets.empty()) return;
    auto isMeant = [&](const ComplexPath& trip) {
        return StringUtils::ToLower(trip.Name) == StringUtils::ToLower(target);
    };
    // "NORTH" finds "North", but " north" doesn't, as only the test for a blank name trims. Blank
    // and unknown names get the first trip.
    auto found = Trim(target).empty() ? Targets.end() : std::ranges::find_if(Targets, isMeant);
    ComplexPath& trip = found == Targets.end() ? Targets.front() : *found;
    if (!trip.IsDrivable()) return;

    // This comes before Set, which turns the car back at once when TurningPoint is 0; set
    // afterwards, it would undo that.
    SetIsGoingOut(true);
    CurrentTarget = &trip;
    partIndex = 0;
    SetIsMoving(true);
    trip.Init();
    makeWaiting = !trip.instantReturn;
    Set(trip.Parts.front());
}

void Car3D::Set(const ComplexPathPart& part) {
    reversedPart = part.Backwards;
    if (IsCarSpeedUp) PathEasing = EasingOf(EaseType::Linear);
    else PathEasing = part.CustomParams ? EasingOf(part.CustomEasingFunction) : OwnEasing();
    SpeedNormal = IsCarSpeedUp ? SpeedFast : GetPathSpeed(part);
    Set(part.PathCurve);
    // The index is the distance from the start of the array, so the part must be an element of
    // CurrentTarget->Parts, not a copy.
    if (&part - CurrentTarget->Parts.data() == CurrentTarget->TurningPoint) SetGoingBack();
}

void Car3D::SetGoingBack() {
    SetIsGoingOut(false);
    if (PathArrive) PathEasing = EasingOf(EaseType::Linear);
    OnGoingBack();
}

// With three parts and a TurningPoint of 1, the end of part 0 makes partIndex 1. The car turns
// back and either waits, with partIndex already at the next part, or drives part 1 at once.
void Car3D::OnAway() {
    ++partIndex;
    if (CurrentTarget && partIndex == CurrentTarget->TurningPoint) {
        SetGoingBack();
        if (makeWaiting) {
            isInTurningPoint = true;
            return;
        }
    }
    if (IsPart(partIndex)) return Set(CurrentTarget->Parts[size_t(partIndex)]);
    // Hurried on its last part, it was taken for one that is going out.
    SetIsGoingOut(false);
    SetAvailable(true);
    EnableColliders(true);
    SetReturned();
}

void Car3D::OnReturn() {
    SetIsGoingOut(false);
    ++partIndex;
    if (IsPart(partIndex)) Set(CurrentTarget->Parts[size_t(partIndex)]);
    else SetReturned();
}

void Car3D::SetReturned() {
    constexpr float dustSettles = 5;
    IsCarSpeedUp = false;
    for (ParticleSystem* dust : WheelParticles)
        if (dust) dust->Stop();
    particleDisableRoutine.Stop();
    particleDisableRoutine = CallTimeout([this] { DisableParticles(); }, dustSettles);
    partIndex = -1;
    pathBeginCalled = false;
    // The base's version is named, because this class's own would step partIndex from -1 to 0 and
    // drive the first part again.
    Vehicle::OnReturn();
}

void Car3D::Summon() {
    if (!Available()) DriveHome();
}

void Car3D::DriveHome() {
    // Whoever waits for it must not wait for ever.
    if (Targets.empty() || !Targets.front().IsDrivable()) return SummonInstant();
    SetIsGoingOut(false);
    CurrentTarget = &Targets.front();
    // Set beforehand, this keeps OnPathBegin from resetting the smoothed speed and the wheels, as
    // if a new trip began.
    pathBeginCalled = true;
    makeWaiting = false;
    if (!GetObject().IsActiveInScene()) return;
    partIndex = CurrentTarget->TurningPoint;
    CurrentTarget->Init();
    Set(CurrentTarget->Parts[size_t(partIndex)]);
}

void Car3D::SummonBack() {
    makeWaiting = isInTurningPoint = false;
    if (partIndex >= 1 && IsPart(partIndex)) Set(CurrentTarget->Parts[size_t(partIndex)]);
}

// The argument isn't used; SpeedFast sets the pace. IsCarSpeedUp is set before DriveHome, because
// the Set in there reads it.
void Car3D::SpeedUp(float) {
    if (!IsMoving() && !isInTurningPoint) SummonBack();
    SetIsGoingOut(true);
    IsCarSpeedUp = true;
    makeWaiting = false;
    if (isInTurningPoint) DriveHome();
}

void Car3D::SummonInstant() {
    pathRoutine.Stop();  // its end would send the car on
    PathInCache = PathSpeedUpCache;
    Vehicle::SummonInstant();
    SetReturned();
}

void Car3D::PutInPark() {
    if (PathDepart && PathDepart->Count() > 0) GetObject().SetPosition((*PathDepart)[0]);
    SetAvailable(true);
}

int Car3D::TimeComeIn() const {
    constexpr float easingShare = 0.8f;
    const ComplexPath* trip = CurrentTarget ? CurrentTarget : Targets.empty() ? nullptr : &Targets.front();
    if (!trip || !trip->IsDrivable()) return 0;
    float seconds = 0;
    for (size_t i = size_t(std::max(partIndex, 0)); i < trip->Parts.size(); ++i) {
        const BezierPath& points = *trip->Parts[i].PathPoints;
        for (int j = 0; j + 1 < points.Count() - 1; ++j)
            seconds += glm::distance(points[j], points[j + 1]) / GetPathSpeed(trip->Parts[i]);
    }
    // Distances of 30 at a speed of 5 take 6 seconds; 0.8 of that is 4.8, which rounds to 5.
    return RoundTo(seconds * easingShare);
}

// Driving

void Car3D::OnPathBegin(const PathData&) {
    SetIsMoving(true);
    if (std::exchange(pathBeginCalled, true)) return;
    SetOrder(0);
    speedVector = lookVectorOffset = {};
    for (SceneObject* wheel : FrontWheels)
        if (wheel) wheel->SetLocalRotation({});
}

Routine Car3D::StartPathPrepareRoutine(SharedPath data) {
    // A car sent off within five seconds of its return would otherwise lose its dust on the way.
    particleDisableRoutine.Stop();
    for (ParticleSystem* dust : WheelParticles) {
        if (!dust) continue;
        dust->GetObject().SetActive(true);
        dust->Play();
    }
    Routine standing = Vehicle::StartPathPrepareRoutine(std::move(data));
    do co_await standing.Waiting();
    while (standing.Step());

    constexpr float firstStep = 0.1f;
    if (IsPart(partIndex)) {
        const ComplexPathPart& part = CurrentTarget->Parts[size_t(partIndex)];
        if (part.CustomParams && part.NewCource) lookVector = GetObject().Forward();
    }
    // A small step along the nose, or against it in reverse, gives the smoothing a direction to
    // start from.
    speedVector = lookVector * (reversedPart ? -firstStep : firstStep);
}

void Car3D::OnMove(SceneObject& moved, Vector3 previous, Vector3 current, Quaternion) {
    constexpr float smoothing = 0.05f, braking = 0.05f, brakingSmoothing = 0.35f;
    constexpr float frameRate = 60, mostDust = 25;
    Vector3 step = current - previous, way = Normalized(step), side(way.z, 0, -way.x);
    float formerSpeed = glm::length(speedVector);
    speedVector = Lerp(speedVector, step, smoothing);
    // From a smoothed speed of 1.2, a step of zero leaves 1.14. That loss of 0.06 counts as
    // braking, and the nose follows seven times as fast.
    bool isBraking = formerSpeed - glm::length(speedVector) >= braking;

    float sign = reversedPart ? -1 : 1;
    Vector3 speed = speedVector * sign;
    way *= sign;
    side *= sign;
    // The smoothed speed lags in a bend, and drift is its sideways part. With way (0, 0, 1) and
    // speed (0.1, 0, 0.5), the nose aims at (-0.2, 0, 1), further into the bend.
    Vector3 drift = side * glm::dot(side, speed);
    lookVector = Lerp(lookVector, way - drift * 2.f, IsCarSpeedUp ? 1 : isBraking ? brakingSmoothing : smoothing);
    SteerWheels(speed - drift);

    // A step of 0.05 makes 3 a second at 60 frames; with a SpeedNormal of 6 that is half, so the
    // rate is 12.5.
    float dustRate = std::min(1.f, glm::length(step) * frameRate / SpeedNormal) * mostDust;
    for (ParticleSystem* dust : WheelParticles)
        if (dust) dust->SetEmissionRate(dustRate);

    if (Normalized(lookVector) != Vector3()) moved.SetLocalRotation(LookRotation(lookVector));
    if (lookVectorOffset != Vector3()) moved.Rotate(lookVectorOffset);
}

// A wheel's own z axis is its axle, while the car's points ahead.
void Car3D::SteerWheels(Vector3 way) {
    for (size_t i = FrontWheels.size(); i-- > 0;) {
        SceneObject* wheel = FrontWheels[i];
        if (!wheel) continue;
        if (IsCarSpeedUp) {
            wheel->SetLocalRotation({});
            continue;
        }
        if (Normalized(way) == Vector3()) continue;
        // The direction is set in the world and read back relative to the parent, where negating y
        // mirrors the steering for reverse.
        wheel->SetRotation(LookRotation(way));
        wheel->Rotate(lookVectorOffset + Vector3(0, 90, 0));
        Quaternion steered = wheel->LocalRotation();
        if (reversedPart) steered.y = -steered.y;
        wheel->SetLocalRotation(steered);
    }
}
