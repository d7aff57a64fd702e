#pragma once

#include "core/collections/FloatPair.h"
#include "engine/scene/Component.h"
#include "town/units/UnitPath.h"

// A waypoint: a rectangle on the ground around its object.
class UnitPathPosition : public Component {
    OBJECT(UnitPathPosition, Component)
public:
    Vector2 Size{1};          // along its own x and z
    FloatPair Wait{2, 4.5f};  // seconds that a unit stays
    uint8_t StateChance = 0;  // out of 99, that a unit plays one of the states when it arrives
    std::vector<UnitPath::AnimationState> States;
    int Users = 0;  // the units that stand on it, or head for it

    Vector3 Center() const { return GetObject().Position(); }
    // Of the world; a local one is in the target's space, or without a target in the waypoint's.
    Vector3 GetRandomPoint(bool local = false, const SceneObject* target = nullptr) const;
    // The same for a point of the waypoint's space.
    Vector3 GetPoint(Vector3 point, bool local = false, const SceneObject* target = nullptr) const;
};
