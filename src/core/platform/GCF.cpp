/*
 * Collects at once or a second later, depending on lastTime, the second of the last collection.
 */
#include "core/platform/GCF.h"

#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/draw/Texture.h"

namespace GCF {

static std::optional<int64_t> lastTime;
static bool scheduled = false;

static void CollectNow() {
    lastTime = Clocks::Time();
    OnCollect();
    Texture::DropUnused();
}

void Collect() {
    if (lastTime == Clocks::Time() - 1) CollectLate();
    else if (lastTime != Clocks::Time()) CollectNow();
}

void CollectLate() {
    // The queue is tested first: without one, scheduled would be set and nothing would clear it
    // again.
    if (!Delay::Queue() || std::exchange(scheduled, true)) return;
    auto collect = [] {
        scheduled = false;
        CollectNow();
    };
    Delay::CallIn(Callback<>(collect), 1);
}

}
