#pragma once

#include "engine/system/Math.h"

// How much of what belongs together is seen beside a window.
namespace MapPatch {

// Around the first thing and, in their order, as many of the others as there is room for beside a window that covers so
// many pixels from the left and from below.
Bounds Beside(Vector2 covered, std::span<const Bounds> things);
// Moves the camera, unless all of it is seen there already.
void Show(const Bounds& patch, Vector2 covered);

}
