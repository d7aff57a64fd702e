#pragma once

#include "engine/object/Enum.h"

namespace Engine {

// Drawn in this order; inside a layer by sorting order, then from far to near, then the older first.
enum class SortingLayer : int { Ground = -3, Roads, Shadows, Default, Effects, Bubbles, UI };
ENUM(SortingLayer, Ground, Roads, Shadows, Default, Effects, Bubbles, UI)

// Counts up for each renderer and sorting group that is made.
uint64_t NextSortingAge();

}
