#pragma once

#include <random>

// Random numbers apart from the game's, so that a seed plays the same moves while the game changes.
class Dice {
public:
    explicit Dice(uint32_t seed) : engine(seed) {}

    float Between(float low, float high) { return std::uniform_real_distribution(low, high)(engine); }
    bool Chance(float share) { return Between(0, 1) < share; }
    Vector2 Within(float reach) { return {Between(-reach, reach), Between(-reach, reach)}; }
    template <class T> T OneOf(const std::vector<T>& choices) { return choices.at(engine() % choices.size()); }

private:
    std::mt19937 engine;
};
