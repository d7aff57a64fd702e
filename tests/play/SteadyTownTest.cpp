#include "app/FullTown.h"
#include "play/PlayTest.h"
#include "support/Allocators.h"

class SlowSteadyTown : public PlayTest {};

// Somebody sets out, a bubble appears: that may allocate, a few times a second. What does so in every frame, or every
// second for each building, shows here at once.
TEST_F(SlowSteadyTown, MostOfItsFramesAllocateNothing) {
    constexpr int frames = 60 * 60;
    StartEngine();
    FullTown::Set();
    Launch();
    RunFor(60);
    int still = 0;
    size_t all = 0;
    const std::string culprits = Allocators::In([&] {
        for (int frame = 0; frame < frames; ++frame) {
            const size_t count = AllocationsIn([] { Frames(); });
            still += count == 0;
            all += count;
        }
    });
    EXPECT_GT(still, frames * 0.9) << culprits;
    EXPECT_LT(all, 4'000u) << culprits;
}
