/*
 * Drives a vehicle along its path in fixed steps, as many as the frame's time has room for.
 * Starting a path first runs it through in one go to count its steps, on the same position,
 * heading and speed that the real drive uses, and then puts these back. VehicleController supplies
 * the rules of a step, while this code keeps the clock, the present point and the step budget.
 */
#include "town/vehicles/VehicleViewController.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "town/vehicles/VehicleController.h"
#include "town/vehicles/VehiclePath.h"

FIELDS(VehicleViewController, isSimulate)

void VehicleViewController::OnWake() {
    SetDirection(GetObject().Forward());
    pos = GetObject().Position();
}

const VehiclePathPoint* VehicleViewController::Point() const {
    if (!path || pathPoint >= std::ssize(path->Points())) return nullptr;
    const VehiclePathPoint& point = path->Points()[size_t(pathPoint)];
    // Losing the target of the first point makes the whole path count as gone.
    return point.Target() && path->Points().front().Target() ? &point : nullptr;
}

int VehicleViewController::StepsForPoint() const {
    const VehiclePathPoint* point = Point();
    // A limit of 2 seconds gives 200 steps, and sped up these pass in a fifth of a second.
    return point ? TruncateTo(point->Limit() * float(kTimeToStep)) : 0;
}

void VehicleViewController::StartPath(VehiclePath* started) {
    path = started;
    if (!started || !started->IsDrivable()) {
        Log::Error(Format("{0} can't start: its path needs points, each with a target", GetObject().Name()),
                   started ? static_cast<Component*>(started) : this);
        // StopPath clears the steps taken, so TimeComeIn gives 0 for a path that failed.
        RouteTime = 0;
        return StopPath(started);
    }
    // The estimate uses the live fields, so the reset has to follow it.
    CalcThisTimeRoute();
    ResetParams();
    step = StepsForPoint();
}

void VehicleViewController::StopPath(VehiclePath*) {
    RouteTimePassed = 0;
    isMove = false;
    isSpeedUp = false;
}

void VehicleViewController::WarpZeroPoint(VehiclePath* to) {
    if (!to) return;
    const std::vector<VehiclePathPoint>& points = to->Points();
    if (points.empty() || !points[0].Target()) return;
    pos = points[0].Target()->Position();
    // Without a heading it could never gather speed.
    if (SceneObject* second = points.size() > 1 ? points[1].Target() : nullptr;
        second && !SamePosition(second->Position(), pos))
        SetDirection(second->Position() - pos);
    isMove = false;
    speed = {};
    pathPoint = 0;
    stepStart = Clock::Now();
    // Lets a running Drive notice that a listener has warped the vehicle.
    ++restarts;
    UpdatePosition(true);
}

void VehicleViewController::UpdatePosition(bool) {
    if (isSimulate) return;
    GetObject().SetPosition(pos);
    GetObject().SetRotation(LookRotation(direction));
}

void VehicleViewController::CalcMoving(bool simulated) {
    if (simulated) Estimate();
    else Drive();
}

void VehicleViewController::Drive() {
    const double now = Clock::Now(), length = 1.0 / StepsPerSecond();
    // Time short of a full step is carried over: after 0.035 seconds three steps of 0.01 run, and
    // 0.005 stay for the next frame.
    while (isMove && now - stepStart > length) {
        stepStart += length;
        uint32_t trip = restarts;
        // The count is tested before it is lowered, so a budget of 200 allows 200 steps, and the
        // next check counts as arrival.
        if (VehicleController::IsFinished(*this, path, Point(), step-- < 1, false)) {
            // A listener has put it on another path, or taken it away.
            if (trip != restarts || IsDestroyed()) return;
            ++pathPoint;
            step = StepsForPoint();
        }
        // Arrival at the last point has cleared isMove through StopPath.
        if (!isMove) return;
        const VehiclePathPoint* point = Point();
        // The path, or a part of it, was destroyed under way.
        if (!point) return StopPath(path);
        VehicleController::NextStep(*this, *point);
        ++RouteTimePassed;
        UpdatePosition(false);
    }
}

void VehicleViewController::Estimate() {
    RouteTime = 0;
    // Each point's budget runs out, so the loop ends even if a point is never reached.
    for (int budget = step;; ++RouteTime) {
        if (VehicleController::IsFinished(*this, path, Point(), budget < 1, true)) {
            ++pathPoint;
            budget = StepsForPoint();
        } else {
            --budget;
        }
        const VehiclePathPoint* point = Point();
        // Returns before the count is raised, so only steps that were driven are counted.
        if (!point || point == &path->Points().back()) return;
        VehicleController::NextStep(*this, *point);
    }
}

void VehicleViewController::CalcThisTimeRoute() {
    // Only these two are put back here; speed and point index are left to the caller's reset.
    Vector3 place = pos, heading = direction;
    ResetParams();
    CalcMoving(true);
    pos = place;
    SetDirection(heading);
}

void VehicleViewController::ResetParams() {
    acceleration = speed = {};
    RouteTimePassed = 0;
    isMove = true;
    pathPoint = 0;
    // Time that passed before the start must not be made up in steps.
    stepStart = Clock::Now();
    ++restarts;
}

int64_t VehicleViewController::CalcTimeForRoute(VehiclePath* route) {
    StartPath(route);
    return TimeComeIn();
}
