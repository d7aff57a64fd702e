/*
 * Declares the sprite modes; a new one goes into both lists.
 */
#pragma once

#include "engine/object/Enum.h"

enum class SpriteMode { Normal, Additive, Grayscale };
ENUM(SpriteMode, Normal, Additive, Grayscale)
