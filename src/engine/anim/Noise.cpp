/*
 * Takes a flat slice of signed 3D noise and maps -1..1 to 0..1, clamping any overshoot.
 */
#include "engine/anim/Noise.h"

#include "engine/system/Math.h"

#include <stb/stb_perlin.h>

namespace Engine {

float PerlinNoise(float x, float y) { return Clamp01(0.5f + 0.5f * stb_perlin_noise3(x, y, 0, 0, 0, 0)); }

}
