#pragma once

#include "engine/scene/Component.h"

class EntityData;

// The places between which the kinds with a WalkableUnit stroll.
class WalkTargets : public Component {
    OBJECT(WalkTargets, Component)
public:
    struct WalkPoint {
        RECORD(WalkPoint)
        Ref<SceneObject> point;
        float distRandom = 0;  // half the side of the square around it

        std::string Name() const { return point ? point->Name() : "Empty"; }
        Vector3 GetCenter() const { return point ? point->Position() : Vector3(); }
        // Anywhere in the square.
        Vector3 Get() const;
        // -1 beside the map.
        int AreaIndex() const;
    };

    struct UnitPoints {
        RECORD(UnitPoints)
        Ref<EntityData> unit;
        std::vector<WalkPoint> points;

        // Both are none without points.
        std::optional<Vector3> GetRandomPoint() const;
        // In an open area, unless none lies in one.
        std::optional<Vector3> GetRandomAvailiablePoint() const;
    };

    // The first entry for that kind, or none.
    static const UnitPoints* GetUnitPoints(const EntityData* kind);
    const std::vector<UnitPoints>& Targets() const { return targets; }

    void OnWake() override { instance = this; }

private:
    static inline Ref<WalkTargets> instance;

    std::vector<UnitPoints> targets;
};
