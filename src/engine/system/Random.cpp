/*
 * Draws all numbers from one generator, so results depend on the seed and the order of calls.
 */
#include "engine/system/Random.h"

#include <random>

namespace Engine::Random {

static std::mt19937 generator{std::random_device()()};

void Seed(uint32_t seed) { generator.seed(seed); }

// 24 bits fit a float exactly, and the largest draw gives exactly 1.
float Value() { return float(generator() >> 8) / float(0xFFFFFF); }

float Range(float low, float high) { return std::lerp(low, high, Value()); }

int Range(int low, int high) {
    if (high <= low) return low;
    // Scales a 32-bit draw to the width: from -2 to 3, a draw of 0x80000000 gives 2, hence 0.
    return int(low + int64_t(generator() * uint64_t(int64_t(high) - low) >> 32));
}

Vector3 Direction() {
    float height = Range(-1.f, 1.f), angle = Range(0.f, 2 * std::numbers::pi_v<float>);
    float radius = std::sqrt(1 - height * height);
    return {radius * std::cos(angle), height, radius * std::sin(angle)};
}

}
