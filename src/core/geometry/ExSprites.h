#pragma once

#include "engine/system/Math.h"

namespace Engine {
class Sprite;
}

// A sprite's rectangle in texture coordinates; an empty one for no sprite.
namespace ExSprites {

// Smaller on each side by so many texels.
Rect UVs(const Sprite* sprite, Vector2 inset = {});
// With the flag, without its clear edges.
Rect UVs(const Sprite* sprite, bool trim);

}
