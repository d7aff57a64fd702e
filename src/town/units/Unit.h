#pragma once

#include "town/units/UnitPath.h"

// Makes its object walk. It saves nothing: its entity decides where it goes.
class Unit : public Component {
    OBJECT(Unit, Component)
public:
    float Speed = 1;  // units a second

    // Wanders from waypoint to waypoint until it is stopped. False while it is not active and enabled.
    bool MoveAround(const UnitPath& path);
    void Stop();
    bool IsMoveRoutineActive() const { return moving.IsRunning(); }

    void OnDisable() override { Stop(); }

private:
    Routine Wander(UnitPath path);
    // False once it is there.
    bool MoveStep(Vector3 destination);
    void SetUsedPoint(UnitPathPosition* point);

    RoutineHandle moving;
    Ref<UnitPathPosition> usedPoint;
};
