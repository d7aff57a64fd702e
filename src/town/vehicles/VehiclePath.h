#pragma once

#include "engine/scene/Component.h"

// A place that a steered vehicle heads for, and how it drives there. A speed of 10 is one unit a second.
struct VehiclePathPoint {
    RECORD(VehiclePathPoint)
    std::string name;
    Ref<SceneObject> target;
    float speed = 5;               // negative: in reverse
    float accelerate = 1;          // the speed gained or lost in a step
    float angleAccelerate = 10;    // the most that it turns in a step, in thousandths of a radian,
    float angleFromSpeed = 1;      // and no more than this many for each unit of speed
    bool useHardBreaking = false;  // while too fast it brakes in a straight line
    float hardControl = 10;        // how firmly the velocity follows the heading
    float tolerance = 0.5f;        // nearer than this it has arrived
    float limit = 2;               // after so many seconds it counts as arrived, wherever it is

    std::string_view Name() const;
    SceneObject* Target() const { return target; }
    float Speed() const { return speed; }
    float Accelerate() const { return accelerate; }
    float Breaking() const { return accelerate; }
    float AngleAccelerate() const { return angleAccelerate; }
    float AngleFromSpeed() const { return angleFromSpeed; }
    float Limit() const { return limit; }
    bool UseHardBreaking() const { return useHardBreaking; }
    float HardControl() const { return hardControl; }
    float Tolerance() const { return tolerance; }
};

// The way of a steered vehicle, from its first point to its last.
class VehiclePath : public Component {
    OBJECT(VehiclePath, Component)
public:
    int64_t TimeForRoute = 0;  // the seconds that its owners reckon with

    const std::vector<VehiclePathPoint>& Points() const { return points; }
    // It has points, and each has a target.
    bool IsDrivable() const;

private:
    Color color;  // for authors
    std::vector<VehiclePathPoint> points;
};
