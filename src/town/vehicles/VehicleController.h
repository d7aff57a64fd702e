#pragma once

#include "engine/scene/Component.h"

class VehiclePath;
class VehicleViewController;
struct VehiclePathPoint;

// The commands to steered vehicles, and the rules of one step. A vehicle obeys first; then all others hear of it, and
// look whether it is theirs.
class VehicleController {
public:
    // A step moves a vehicle by its velocity times this, and turns it by at most its bounds times this.
    static constexpr float k = 0.001f;
    // A point that lies within so many degrees of straight behind may just have been passed.
    static constexpr float angleAccelerate = 30;

    static inline Event<VehicleViewController&, VehiclePath*> OnStart, OnFinished, OnWarp;
    static inline Event<VehicleViewController&, const VehiclePathPoint&> OnPoint;
    static inline Event<VehicleViewController&> OnSpeedUp;

    // From where it stands.
    static void StartPath(VehicleViewController& vehicle, VehiclePath* path);
    // Until the end of the path.
    static void SpeedUp(VehicleViewController& vehicle);
    // It stands on the first point, facing the second.
    static void Warp(VehicleViewController& vehicle, VehiclePath* path);

    // The point has a target.
    static void NextStep(VehicleViewController& vehicle, const VehiclePathPoint& point);
    static void Rotate(VehicleViewController& vehicle, const VehiclePathPoint& point);
    static void Accelerate(VehicleViewController& vehicle, const VehiclePathPoint& point);
    static void Break(VehicleViewController& vehicle, const VehiclePathPoint& point);
    // Whether the point is reached. Unless it is simulated, that raises OnPoint, and at the last one OnFinished.
    static bool IsFinished(VehicleViewController& vehicle, VehiclePath* path, const VehiclePathPoint* point,
                           bool finishByTime, bool isSimulate);

    // Whole seconds from the first point to the last but one. The dummy, which it puts beside the vehicle, then drives
    // the path unseen and raises its events.
    static int64_t CalcTimeForRoute(VehiclePath* path, const VehicleViewController& vehicle);
    static VehicleViewController& DummyController();

private:
    static inline Ref<SceneObject> dummy;
    static inline Ref<VehicleViewController> _dummyController;
};
