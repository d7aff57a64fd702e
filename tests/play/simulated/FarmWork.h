#pragma once

#include "play/simulated/Occupation.h"

namespace Simulated {

// Fields, animals, fruit plants, and whatever else makes goods.
class FarmWork : Occupation {
public:
    using Occupation::Occupation;

    void Collect();
    // Of what he needs most.
    void Sow();
    void FeedAnimals();
    void StartJobs();
    // Taps on whatever takes longest, while there is magic.
    void Hurry();
};

}
