#pragma once

#include "engine/system/Math.h"

namespace Engine {
class Camera;
}

namespace ExCamera {

// The pointer, from (0, 0) at the lower left of the screen to (1, 1).
Vector2 MouseViewport();
Ray MouseRay(const Camera& camera);

}
