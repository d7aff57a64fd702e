#pragma once

#include "town/units/UnitPathPosition.h"

// Where units may walk inside a place: waypoints, joined by ways that lead in both directions.
//
//     "WalkPath": [ { "Start": "#trough", "End": "#gate" } ]
class UnitPath {
public:
    RECORD(UnitPath)
    struct Transition {
        RECORD(Transition)
        Ref<UnitPathPosition> Start, End;
    };

    std::vector<Transition> WalkPath;

    // Once, before it is asked anything.
    void Init();
    bool IsEmtpy() const { return WalkPath.empty(); }

    // Each gives none when there is no such waypoint.
    UnitPathPosition* GetRandom() const;
    UnitPathPosition* GetNearest(Vector3 position) const;
    // One of the neighbours that have the fewest users.
    UnitPathPosition* GetNext(const UnitPathPosition& current) const;

private:
    std::vector<Ref<UnitPathPosition>> nodes;
};
