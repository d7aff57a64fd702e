#pragma once

#include "engine/draw/Geometry.h"
#include "engine/object/Enum.h"

namespace Engine {

// Where a filling goes as it grows; the round ones begin at the top.
enum class FillDirection : uint8_t { Right, Left, Up, Down, Clockwise, Counterclockwise };
ENUM(FillDirection, Right, Left, Up, Down, Clockwise, Counterclockwise)

// Leaves of the triangles what lies in the filled share of a rectangle.
void CutToFill(Geometry& geometry, Rect whole, FillDirection direction, float amount);

}
