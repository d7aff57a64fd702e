#pragma once

#include "SynthLayer.h"

// How one clip is made. The README of data/tables/sounds tells what the members mean.
struct SynthClip {
    RECORD(SynthClip)

    std::vector<SynthLayer> layers;
    float peak = 0.35f;
    float room = 0;
    float loop = 0;

    // The same samples every time. Throws for what makes no sound, or one too long.
    std::vector<float> Render() const;
};
