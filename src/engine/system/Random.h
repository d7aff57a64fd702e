#pragma once

// The program's one source of random numbers: a seeded run repeats.
namespace Engine::Random {

void Seed(uint32_t seed);
// Both ends included.
float Value();
float Range(float low, float high);
// Without the upper end; the lower one when nothing lies between.
int Range(int low, int high);
Vector3 Direction();

}
