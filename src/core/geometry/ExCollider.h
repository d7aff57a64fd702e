#pragma once

#include "engine/system/Math.h"

namespace ExCollider {

// At whatever height; the edges count.
inline bool IsInside(Vector3 point, const Bounds& box) { return box.Contains({point.x, box.center.y, point.z}); }

}
