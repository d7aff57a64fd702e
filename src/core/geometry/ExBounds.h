#pragma once

#include "core/geometry/ExVectors.h"
#include "engine/system/Math.h"

namespace ExBounds {

// A flat one lies at the height of the centre.
inline Vector3 GetRandomPoint(const Bounds& box, bool flat = false) {
    return box.center + (flat ? ExVectors::RandomXZ : ExVectors::RandomXYZ)(box.size, -0.5f, 0.5f);
}

}
