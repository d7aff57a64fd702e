#pragma once

#include "town/vehicles/Vehicle.h"

// For parts at or below a Vehicle when that wakes, hidden ones too. They are told from the last to the first.
class IVehicleMoveReactor {
public:
    virtual void PathBegin(const Vehicle::PathData& data) = 0;
    // Not for a path that was replaced; but also without a PathBegin, when the vehicle is put home at once.
    virtual void PathDone(const Vehicle::PathData& data) = 0;
    // `parent` is that of the vehicle's object.
    virtual void OnMove(SceneObject* parent, Vector3 previous, Vector3 current, Quaternion rotation) = 0;

protected:
    ~IVehicleMoveReactor() = default;
};
