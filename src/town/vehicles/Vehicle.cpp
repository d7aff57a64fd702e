/*
 * Drives an object along curves and tells its reactors how it goes. OnWake prepares the paths from
 * scene nodes; Send takes the way out, Summon the way in, and Set starts the routine that moves
 * the object frame by frame. A finished way out leads to OnAway, which summons the vehicle back;
 * after a way in it is available and its colliders are on again. Send needs the available flag set
 * and Summon needs it cleared, as PathBegin does for each path.
 */
#include "town/vehicles/Vehicle.h"

#include "engine/anim/Spline.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "presentation/behaviours/BezierPath.h"
#include "state/entities/EntityBase.h"
#include "town/vehicles/IVehicleMoveReactor.h"

FIELDS(Vehicle, PathIn, PathOut, PathSpeedUp, PathFirst, SpeedNormal, SpeedFast, kInertial, Colliders)

// Each rotation has an equal share of 0..1, in which it turns into the next; the last one's share stays as it is.
static Quaternion RotationAmong(std::span<const Quaternion> rotations, float position) {
    if (rotations.empty()) return {};
    int last = int(rotations.size()) - 1;
    // With 4 rotations, position 0.3 gives place 1.2: a fifth of the way from the second to the
    // third. Position 1 gives 4, which is held at the last index.
    float place = position * float(rotations.size());
    int index = Clamp(FloorTo(place), 0, last);
    return Vehicle::Interp(rotations[index], rotations[std::min(index + 1, last)], place - float(index));
}

Vehicle::PathData::PathData(std::span<const Ref<SceneObject>> nodes) {
    std::vector<Vector3> positions;
    std::vector<Quaternion> rotations;
    for (const SceneObject* node : nodes) {
        if (!node) continue;
        positions.push_back(node->Position());
        rotations.push_back(node->Rotation());
    }
    Path = Spline::ControlPoints(positions);
    // Each control point gets the rotation at its share of the path: the third of five takes the
    // one at 0.5.
    for (size_t i = 0; i < Path.size(); ++i)
        Rotation.push_back(RotationAmong(rotations, float(i) / float(Path.size() - 1)));
    Length = CalculateLength(true);
}

// Length is calculated from Path, so Path must be declared before it in the class: members are
// initialised in that order.
Vehicle::PathData::PathData(std::span<const Vector3> points, bool bezierPass)
    : Path(bezierPass ? Spline::ControlPoints(points) : std::vector(points.begin(), points.end())),
      Rotation(Path.size()), Length(CalculateLength(bezierPass)) {}

Vector3 Vehicle::PathData::GetAtPos(float position) const { return Spline::PointAt(Path, position); }

Quaternion Vehicle::PathData::RotationAt(float position) const { return RotationAmong(Rotation, position); }

// Sums straight distances. Without the edges, points at 0, 1, 3 and 4 on a line give 2, the middle
// stretch alone.
float Vehicle::PathData::CalculateLength(bool skipEdges) const {
    size_t edge = skipEdges ? 1 : 0;
    float length = 0;
    for (size_t i = 1 + edge; i + edge < Path.size(); ++i) length += glm::distance(Path[i - 1], Path[i]);
    return length;
}

void Vehicle::PathData::Rotate(float angle) {
    // Multiplied from the left, the turn is about the world's vertical axis, not about each
    // rotation's own.
    for (Quaternion& rotation : Rotation) rotation = FromEuler({0, angle, 0}) * rotation;
}

EntityBase* Vehicle::Owner() const { return owner; }

void Vehicle::SetOwner(EntityBase* value) { owner = value; }

void Vehicle::Init(EntityBase* entity, EntityData&) { owner = entity; }

void Vehicle::OnLoaded() {
    if (!Colliders.empty()) return;
    for (BoxCollider* collider : GetObject().GetComponentsBelow<BoxCollider>(true)) Colliders.push_back(collider);
}

void Vehicle::OnWake() {
    PathEasing = OwnEasing();
    auto reactors = GetObject().GetComponentsBelow<IVehicleMoveReactor>(true);
    Reactors.assign(reactors.begin(), reactors.end());
    // The first vehicle of a type to wake keeps the entry; try_emplace doesn't replace it. So
    // OnDestroy checks whose entry it is before erasing.
    Vehicles.try_emplace(&DynamicType(), this);
    if (!PathIn) return Log::Error("Path is null for " + GetObject().Name(), this);

    PathInCache = std::make_shared<PathData>(PathIn->Nodes);
    PathOutCache = std::make_shared<PathData>(PathOut ? PathOut->Nodes : PathIn->ReverseNodes());
    PathSpeedUpCache = PathSpeedUp ? std::make_shared<PathData>(PathSpeedUp->Nodes) : PathInCache;
    if (!PathInCache->Path.empty()) GetObject().SetPosition(PathInCache->GetAtPos(0));
}

void Vehicle::OnDestroy() {
    owner = nullptr;
    auto entry = Vehicles.find(&DynamicType());
    if (entry != Vehicles.end() && entry->second == this) Vehicles.erase(entry);
}

template <class Call> void Vehicle::TellReactors(Call&& call) {
    for (size_t i = Reactors.size(); i-- > 0;)
        if (IVehicleMoveReactor* reactor = Reactors[i]) call(*reactor);
}

void Vehicle::EnableColliders(bool enabled) {
    for (BoxCollider* collider : Colliders)
        if (collider) collider->SetEnabled(enabled);
}

void Vehicle::PlayFirstAppearance() {
    if (PathFirst) Set(std::make_shared<PathData>(PathFirst->Nodes));
}

void Vehicle::Send() {
    if (!available) return;
    isGoingOut = true;
    Set(PathOutCache);
}

void Vehicle::Summon() {
    if (available) return;
    isGoingOut = false;
    Set(isSpeedUp ? PathSpeedUpCache : PathInCache);
}

void Vehicle::SummonInstant() {
    isGoingOut = false;
    if (SharedPath data = PathInCache) {
        if (!data->Path.empty()) GetObject().SetPosition(data->GetAtPos(1));
        TellReactors([&](IVehicleMoveReactor& reactor) { reactor.PathDone(*data); });
    }
    isSpeedUp = false;
    available = true;
    isMoving = false;
    EnableColliders(true);
}

void Vehicle::SpeedUp(float) {
    // Set before the call, because Summon chooses the path by it. The routine takes its speed from
    // it too, and PathDone clears it.
    isSpeedUp = true;
    Vehicle::Summon();
}

void Vehicle::Set(SharedPath data) {
    if (data) StartRoutine(pathRoutine, PathMoveRoutine(std::move(data)));
}

float Vehicle::EaseFunc(float start, float end, float progress) const {
    // The even quarter keeps the vehicle moving where the sine is flat. Going out from 0 to 1,
    // progress 0.5 eases to 0.293, and the mix gives 0.345.
    constexpr float evenShare = 0.25f;
    float eased = Ease(isGoingOut ? EaseType::EaseInSine : EaseType::EaseOutSine, start, end, progress);
    return Lerp(eased, Lerp(start, end, progress), evenShare);
}

Vehicle::Easing Vehicle::EasingOf(EaseType type) {
    return [type](float start, float end, float progress) { return Ease(type, start, end, progress); };
}

Vehicle::Easing Vehicle::OwnEasing() const {
    // Holds a bare pointer to the vehicle, so it must not outlive it.
    return [this](float start, float end, float progress) { return EaseFunc(start, end, progress); };
}

Quaternion Vehicle::Interp(const SceneObject& a, const SceneObject& b, float amount) {
    return Interp(a.Rotation(), b.Rotation(), amount);
}

Routine Vehicle::StartPathPrepareRoutine(SharedPath) { co_await NextFrame(); }

void Vehicle::OnMove(SceneObject& moved, Vector3 previous, Vector3 current, Vector3, Quaternion rotation) {
    OnMove(moved, previous, current, rotation);
}

void Vehicle::OnAway() { Vehicle::Summon(); }

void Vehicle::PathBegin(const PathData& data) {
    available = false;
    isMoving = false;
    EnableColliders(false);
    OnPathBegin(data);
}

void Vehicle::PathDone(const PathData&) {
    isMoving = false;
    // Both flags must be settled before OnAway: its Summon does nothing while the vehicle is
    // available, and would take the fast path if isSpeedUp were still set.
    isSpeedUp = false;
    available = !isGoingOut;
    if (isGoingOut) return OnAway();
    EnableColliders(true);
    OnReturn();
}

Routine Vehicle::PathMoveRoutine(SharedPath data) {
    constexpr float gapClosed = 0.9f, lookAheadUnit = 0.033f;
    // A routine that one of its own hooks has stopped runs on to its next wait, and must leave the new path alone.
    auto isOver = [this, number = ++pathsBegun] { return number != pathsBegun || IsDestroyed(); };

    PathBegin(*data);
    if (isOver()) co_return;
    TellReactors([&](IVehicleMoveReactor& reactor) { reactor.PathBegin(*data); });
    if (isOver()) co_return;
    co_await StartPathPrepareRoutine(data);

    SceneObject& object = GetObject();
    bool hasLength = data->Length > 0;
    // The share of the path driven in a second: a speed of 2 on a length of 10 gives 0.2, so five
    // seconds in all.
    float rate = hasLength ? (isSpeedUp ? SpeedFast : SpeedNormal) / data->Length : 0;
    float from = data->IsReversed ? 1 : 0, to = 1 - from;
    // A path without length begins as finished: the loop makes one step and ends, and nothing is
    // divided by zero.
    float progress = hasLength ? 0 : 1;
    auto pointAt = [&](float place) { return data->Path.empty() ? object.Position() : data->GetAtPos(place); };
    while (!isOver()) {
        float place = PathEasing(from, to, progress);
        Vector3 previous = object.Position(), current = pointAt(place);
        Vector3 future = pointAt(PathEasing(from, to, std::min(1.f, progress + kInertial * lookAheadUnit * rate)));
        Quaternion rotation = data->RotationAt(place);
        // Closing nine tenths of the gap softens the leap to a path that begins elsewhere: of 10
        // units, 1 is left after a frame and 0.1 after two, if the point stands still.
        object.SetPosition(hasLength ? Lerp(previous, current, gapClosed) : current);
        OnMove(object, previous, current, future, rotation);
        TellReactors([&](IVehicleMoveReactor& reactor) {
            if (!isOver()) reactor.OnMove(object.Parent(), previous, current, rotation);
        });
        // Tested after the step, so that the end of the path is also shown and reported.
        if (progress >= 1) break;
        progress = std::min(1.f, progress + Clock::Delta() * rate);
        co_await NextFrame();
    }
    if (isOver()) co_return;

    // Cleared before the hooks, since PathDone may start the next path through OnAway, and
    // clearing it later would lose the new handle. The reactors hear of the end first for the same
    // reason.
    pathRoutine = {};
    TellReactors([&](IVehicleMoveReactor& reactor) { reactor.PathDone(*data); });
    PathDone(*data);
}

Routine Vehicle::RotateTowardPathRoutine(SharedPath data, bool instant) {
    if (!data || data->Path.size() < 2) co_return;
    const std::vector<Vector3>& points = data->Path;
    // The first stretch as it is driven: a reversed path starts at its last point.
    Vector3 way = data->IsReversed ? points[points.size() - 2] - points.back() : points[1] - points[0];
    SceneObject& object = GetObject();
    float start = object.Euler().y;
    // A stretch that is only vertical has no heading, so the present one is kept.
    float target = SamePosition({way.x, 0, way.z}, {}) ? start : glm::degrees(std::atan2(way.x, way.z));

    // Turns a second: 90 degrees take about one second, while anything up to 21.5 degrees meets
    // the limit of 4 and takes a quarter of one.
    float rate = std::min(4.f, 90 / (std::abs(DeltaAngle(start, target)) + 1));
    for (float turned = 0; !instant;) {
        turned = std::min(1.f, turned + Clock::Delta() * rate);
        if (turned >= 1) break;
        object.SetEuler({0, LerpAngle(start, target, Ease(EaseType::EaseInOutSine, turned)), 0});
        co_await NextFrame();
    }
    // Ends exactly on the target and level. When instant, this is the whole turn.
    object.SetEuler({0, target, 0});
}
