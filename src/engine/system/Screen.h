#pragma once

#include "engine/object/Event.h"

namespace Engine::Screen {

// In pixels.
Vector2Int Size();
void SetSize(Vector2Int size);
inline bool IsPortrait() { return Size().y > Size().x; }
inline Event<> OnResized;

// Dots per inch; never 0.
float Dpi();
void SetDpi(float dpi);

}
