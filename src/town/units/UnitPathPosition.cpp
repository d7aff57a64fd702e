/*
 * Picks points on a waypoint's rectangle and converts them to the space asked for.
 */
#include "town/units/UnitPathPosition.h"

#include "core/geometry/ExVectors.h"
#include "engine/object/Fields.h"

FIELDS(UnitPathPosition, Size, Wait, StateChance, States)

Vector3 UnitPathPosition::GetRandomPoint(bool local, const SceneObject* target) const {
    return GetPoint(ExVectors::RandomXZ({Size.x, 0, Size.y}, -0.5f, 0.5f), local, target);
}

Vector3 UnitPathPosition::GetPoint(Vector3 point, bool local, const SceneObject* target) const {
    if (local && !target) return point;
    // By way of the world, since the target may be placed or turned differently.
    Vector3 world = GetObject().ToWorld(point);
    return local ? target->ToLocal(world) : world;
}
