#pragma once

#include "engine/scene/Component.h"

class VehiclePath;
struct VehiclePathPoint;

// A vehicle that steers from point to point in fixed steps, so that its way never depends on the frames.
// Its commands come through VehicleController, which also tells others of them.
class VehicleViewController : public Component {
    OBJECT(VehicleViewController, Component)
public:
    static constexpr int kTimeToStep = 100;  // steps a second
    static constexpr int kSpeedUp = 10;      // times as many when it is sped up

    bool isSimulate = false;      // it only computes, and never moves its object
    int64_t RouteTime = 0;        // the steps estimated for the path, without its last leg
    int64_t RouteTimePassed = 0;  // and those taken

    bool IsMove() const { return isMove; }
    bool IsSpeedUp() const { return isSpeedUp; }
    // The one that it heads for; null when there is none.
    const VehiclePathPoint* Point() const;

    Vector3 Pos() const { return pos; }
    Vector3 Direction() const { return direction; }
    // Units in 1,000 steps.
    Vector3 Speed() const { return speed; }
    // What the last step added to the velocity, and to the heading.
    Vector3 Acceleration() const { return acceleration; }
    Vector3 DifDirection() const { return difDirection; }
    bool Reverse() const { return reverse; }
    void SetPos(Vector3 value) { pos = value; }
    void SetDirection(Vector3 value) { direction = Normalized(value); }
    void SetSpeed(Vector3 value) { speed = value; }
    void SetAcceleration(Vector3 value) { acceleration = value; }
    void SetDifDirection(Vector3 value) { difDirection = value; }
    void SetReverse(bool value) { reverse = value; }

    // A path that can't be driven is logged, and the vehicle stands.
    virtual void StartPath(VehiclePath* started);
    virtual void StopPath(VehiclePath* finished);
    virtual void SpeedUpPath() { isSpeedUp = true; }
    // Runs the steps that are due; or, simulated, counts those of the whole path into RouteTime.
    virtual void CalcMoving(bool simulated);
    virtual void WarpZeroPoint(VehiclePath* to);
    // After every step, and with force after a warp.
    virtual void UpdatePosition(bool force);

    // Whole seconds left by the estimate; negative once that is used up.
    int64_t TimeComeIn() const { return (RouteTime - RouteTimePassed) / StepsPerSecond(); }
    // Starts the path without telling anybody, and gives its estimate.
    int64_t CalcTimeForRoute(VehiclePath* route);

    void OnWake() override;
    void OnFrame() override { CalcMoving(false); }

protected:
    void CalcThisTimeRoute();
    void ResetParams();

    bool isMove = false, isSpeedUp = false;
    Ref<VehiclePath> path;
    int pathPoint = 0;
    int step = 0;          // how many are left for the present point
    double stepStart = 0;  // the frame clock at the last step; in single precision it would stop growing after hours
    Vector3 direction = AxisForward;

private:
    int StepsPerSecond() const { return isSpeedUp ? kTimeToStep * kSpeedUp : kTimeToStep; }
    int StepsForPoint() const;
    void Drive();
    void Estimate();

    Vector3 pos, speed, acceleration, difDirection;
    bool reverse = false;
    uint32_t restarts = 0;  // starts and warps
};
