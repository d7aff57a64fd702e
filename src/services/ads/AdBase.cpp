/*
 * Times a source's loads through the shared queue and ranks it for showing by its expected revenue
 * and its number of shows.
 */
#include "services/ads/AdBase.h"

#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "services/ads/AdLoadingQueue.h"

FIELDS(AdBase)

void AdBase::EnqueueLoad() { AdLoadingQueue::Enqueue(this); }

void AdBase::EnqueueLoadIn(float seconds) {
    Delay::CallIn({this, [this] { EnqueueLoad(); }}, seconds);
}

void AdBase::RetryAfterFailure() {
    lastRequest = Clocks::Time();
    EnqueueLoadIn(2.5f);
}

void AdBase::LoadNext() {
    // Counts as long past, so HasFailedLately is false from here on.
    lastRequest = 0;
    EnqueueLoadIn(0.5f);
}

void AdBase::Init(const AdPlacementData& placement) {
    data = placement;
    SetShowCount(0);
    Init();
}

void AdBase::SetShowCount(int value) {
    showCount = value;
    // With expectedCPM 10 this gives 10 before any show, 8.5 after one, 7.75 after two, and nears
    // 7.
    showSequencer = data.expectedCPM * (0.7f + 0.3f * std::pow(0.5f, float(value)));
}

bool AdBase::HasFailedLately() const {
    constexpr int64_t retrySeconds = 6;
    const int64_t passed = Clocks::Time() - lastRequest;  // below 0 when the clock was set back
    return passed >= 0 && passed < retrySeconds;
}
