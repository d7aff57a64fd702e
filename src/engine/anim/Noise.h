#pragma once

namespace Engine {

// Smooth, from 0 to 1, and always the same at one place; it changes over distances of about 1.
float PerlinNoise(float x, float y);

}
