#include "town/units/UnitPathPosition.h"

#include "core/geometry/ExVectors.h"
#include "engine/object/Fields.h"

FIELDS(UnitPathPosition, Size, Wait)

Vector3 UnitPathPosition::GetRandomPoint() const {
    return GetObject().ToWorld(ExVectors::RandomXZ({Size.x, 0, Size.y}, -0.5f, 0.5f));
}
