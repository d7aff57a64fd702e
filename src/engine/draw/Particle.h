#pragma once

#include "engine/system/Math.h"

namespace Engine {

// Each system has its own, so that a seed repeats an effect whatever else draws numbers meanwhile.
class ParticleRandom {
public:
    explicit ParticleRandom(uint32_t seed) : state(seed) {}

    float Between(float low, float high) { return LerpUnclamped(low, high, float(Next() >> 8) / 0x1p24f); }
    uint32_t Below(size_t count) { return uint32_t(uint64_t(Next()) * count >> 32); }

private:
    // A counter through a hash: neighbouring seeds have nothing in common, and no heavy header is needed.
    uint32_t Next() {
        uint32_t bits = state += 0x9E3779B9;
        bits = (bits ^ bits >> 16) * 0x85EBCA6B;
        bits = (bits ^ bits >> 13) * 0xC2B2AE35;
        return bits ^ bits >> 16;
    }

    uint32_t state;
};

struct Particle {
    // From 0 at its birth to 1 at its end.
    float Age() const { return startLifetime > 0 ? Clamp01(1 - remainingLifetime / startLifetime) : 1; }

    Vector3 position, velocity;  // in the world, or in the system's own space
    float remainingLifetime = 0, startLifetime = 0;
    float size = 1;
    float rotation = 0, spin = 0;
    Color color;
    uint32_t sprite = 0;
};

}
