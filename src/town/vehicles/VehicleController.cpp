/*
 * Steers vehicles one small step at a time and decides when they have arrived at a point. In a
 * step the heading turns toward the point's target, then the velocity is braked or pulled toward
 * that heading, and last the position moves. The same rules serve real drives and estimates, for
 * which a hidden dummy vehicle is used. All driving state lives in the vehicle.
 */
#include "town/vehicles/VehicleController.h"

#include "town/vehicles/VehiclePath.h"
#include "town/vehicles/VehicleViewController.h"

// 0 when either has no direction.
static float RadiansBetween(Vector3 a, Vector3 b) {
    a = Normalized(a), b = Normalized(b);
    if (a == Vector3() || b == Vector3()) return 0;
    // The arc tangent keeps its precision for nearly parallel vectors, where an arc cosine would
    // lose it, and gives 0 to pi without a sign.
    return std::atan2(glm::length(glm::cross(a, b)), glm::dot(a, b));
}

static Vector3 TurnedToward(Vector3 heading, Vector3 to, float maxRadians) {
    float angle = std::min(RadiansBetween(heading, to), maxRadians);
    if (angle <= 0) return heading;
    Vector3 axis = Normalized(glm::cross(heading, Normalized(to)));
    // With the point straight behind any axis would do: this one keeps a vehicle on the ground.
    if (axis == Vector3()) axis = LookRotation(heading) * AxisUp;
    return glm::angleAxis(angle, axis) * heading;
}

void VehicleController::StartPath(VehicleViewController& vehicle, VehiclePath* path) {
    vehicle.StartPath(path);
    OnStart(vehicle, path);
}

void VehicleController::SpeedUp(VehicleViewController& vehicle) {
    vehicle.SpeedUpPath();
    OnSpeedUp(vehicle);
}

void VehicleController::Warp(VehicleViewController& vehicle, VehiclePath* path) {
    vehicle.WarpZeroPoint(path);
    OnWarp(vehicle, path);
}

void VehicleController::NextStep(VehicleViewController& vehicle, const VehiclePathPoint& point) {
    // Taken before the turn, since the last two lines store what this step changed.
    Vector3 velocity = vehicle.Speed(), heading = vehicle.Direction();
    Rotate(vehicle, point);
    // Rotate has already run, so this measures the velocity against the new heading.
    bool tooFast = glm::length(velocity) > std::abs(point.Speed()) &&
                   (glm::dot(velocity, vehicle.Direction()) > 0 || vehicle.Reverse());
    if (point.UseHardBreaking() && tooFast) Break(vehicle, point);
    else Accelerate(vehicle, point);
    vehicle.SetPos(vehicle.Pos() + vehicle.Speed() * k);
    vehicle.SetAcceleration(vehicle.Speed() - velocity);
    vehicle.SetDifDirection(vehicle.Direction() - heading);
}

void VehicleController::Rotate(VehicleViewController& vehicle, const VehiclePathPoint& point) {
    Vector3 to = point.Target()->Position() - vehicle.Pos();
    // A standing vehicle can't turn. At speed 5 with the default limits of 10 and 1, the bound is
    // min(10, 5) * 0.001 = 0.005 radians.
    float bound = std::min(point.AngleAccelerate(), glm::length(vehicle.Speed()) * point.AngleFromSpeed()) * k;
    // In reverse the heading turns away from the target, so that the tail leads.
    vehicle.SetDirection(TurnedToward(vehicle.Direction(), vehicle.Reverse() ? -to : to, bound));
}

void VehicleController::Accelerate(VehicleViewController& vehicle, const VehiclePathPoint& point) {
    vehicle.SetReverse(point.Speed() < 0);
    Vector3 velocity = vehicle.Speed(), heading = vehicle.Direction();
    float wanted = std::abs(point.Speed()), gear = vehicle.Reverse() ? -1 : 1;
    bool tooFast = glm::length(velocity) > wanted && (glm::dot(velocity, heading) >= 0 || vehicle.Reverse());

    Vector3 push = heading * ((tooFast ? -gear : gear) * point.Accelerate());
    float pushed = glm::length(velocity + push);
    // This sum gives only the direction, as its length is normalized away below. A larger
    // HardControl lets the heading outweigh the old velocity, so there is less drift.
    Vector3 steered = velocity + heading * (glm::length(push) * (point.HardControl() + 1) * gear);
    // The clamp stops at the wanted speed from either side: with a push of 1 and 5 wanted, 4.5
    // along the heading becomes 5, and 8 becomes 7.
    vehicle.SetSpeed(Normalized(steered) * (tooFast ? std::max(wanted, pushed) : std::min(wanted, pushed)));
}

void VehicleController::Break(VehicleViewController& vehicle, const VehiclePathPoint& point) {
    vehicle.SetReverse(point.Speed() < 0);
    // It may fall below the wanted speed: 5.5 with 5 wanted and a braking of 1 becomes 4.5, and
    // the next step accelerates again.
    vehicle.SetSpeed(MoveTowards(vehicle.Speed(), {}, point.Breaking()));
}

bool VehicleController::IsFinished(VehicleViewController& vehicle, VehiclePath* path, const VehiclePathPoint* point,
                                   bool finishByTime, bool isSimulate) {
    if (!point) return true;
    Vector3 to = point->Target()->Position() - vehicle.Pos();
    float distance = glm::length(to);
    // Within one step's travel the target may already lie behind, so a fast vehicle doesn't miss a
    // point with a small tolerance.
    bool passed = finishByTime || (distance < glm::length(vehicle.Speed()) * k &&
                                   glm::degrees(RadiansBetween(-vehicle.Speed(), to)) < angleAccelerate);
    if (!passed && !(distance < point->Tolerance())) return false;
    if (isSimulate) return true;

    // Compared by address, so the point must be the path's own element and not a copy.
    bool isLast = path && !path->Points().empty() && point == &path->Points().back();
    OnPoint(vehicle, *point);
    if (isLast) {
        // Stopped before the event, or a path that a listener starts there would be stopped at
        // once.
        vehicle.StopPath(path);
        OnFinished(vehicle, path);
    }
    return true;
}

VehicleViewController& VehicleController::DummyController() {
    if (!dummy) dummy = &SceneObject::Create("transportDummy");
    if (!_dummyController) _dummyController = &dummy->GetOrAddComponent<VehicleViewController>();
    return *_dummyController;
}

int64_t VehicleController::CalcTimeForRoute(VehiclePath* path, const VehicleViewController& vehicle) {
    VehicleViewController& driver = DummyController();
    driver.isSimulate = true;
    driver.GetObject().SetParent(vehicle.GetObject().Parent());
    // The estimate starts from the driver's own position and heading, so it must first be put at
    // the start of the path.
    driver.WarpZeroPoint(path);
    return driver.CalcTimeForRoute(path);
}
