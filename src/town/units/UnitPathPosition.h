#pragma once

#include "core/collections/FloatPair.h"
#include "engine/scene/Component.h"

// A waypoint: a rectangle on the ground around its object.
class UnitPathPosition : public Component {
    OBJECT(UnitPathPosition, Component)
public:
    Vector2 Size{1};          // along its own x and z
    FloatPair Wait{2, 4.5f};  // seconds that a unit stays
    int Users = 0;            // the units that stand on it, or head for it

    Vector3 Center() const { return GetObject().Position(); }
    // Of the world.
    Vector3 GetRandomPoint() const;
};
