/*
 * Keeps the screen's size and density for the program.
 */
#include "engine/system/Screen.h"

namespace Engine::Screen {

static Vector2Int size{1600, 900};
static float dpi = 0;

Vector2Int Size() { return size; }

void SetSize(Vector2Int value) {
    value = glm::max(value, 1);
    // Listeners already see the new size; an unchanged one raises nothing.
    if (std::exchange(size, value) != value) Guarded(nullptr, OnResized);
}

float Dpi() { return dpi > 0 ? dpi : 160; }
void SetDpi(float value) { dpi = value; }

}
