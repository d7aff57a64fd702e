#pragma once

#include "town/units/Unit.h"

namespace Engine {
class WalkAgent;
}

// A unit whose legs an agent routes over the town's walking surface. Without a surface, or off it, it walks straight.
class TownUnit : public Unit {
    OBJECT(TownUnit, Unit)
public:
    // The enabled ones that want to be avoided.
    static inline UnitList Units;

    bool MoveAroundWithNavigator = true;
    bool IncludeInAvoidanceList = true;

    // It walks through others instead of around them.
    bool LocalAvoidaneDisabled() const;
    void SetLocalAvoidaneDisabled(bool value);
    // The agent still has a way to go.
    bool NavMeshAgentIsActive() const;

    // For the step through a door, which lies inside an obstacle. A stop takes it back.
    void WalkNextLegStraight() { isNextLegStraight = true; }

    using Unit::InitEarly;
    // Puts the unit on the surface, if that is near.
    void InitEarly() override;
    void SetIsPaused(bool value) override;
    void Stop() override;
    void MoveStart(Vector3 destination) override;
    bool MoveStep(Vector3 destination, float speed) override;
    void MoveStop() override;
    const UnitList* GetOthers() const override { return &Units; }

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDespawned() override;

private:
    Ref<WalkAgent> navAgent;
    bool originalObstacleAvoidance = true, authoredNavigator = true, isNextLegStraight = false;
    bool navMeshAgentIsUsed = false;  // in this leg
};
