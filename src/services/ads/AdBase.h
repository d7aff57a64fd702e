#pragma once

#include "engine/scene/Component.h"
#include "services/ads/AdPlacementData.h"

// One source of ads. Its manager adds it to itself, sets its callbacks, and hands it its placement.
class AdBase : public Component {
    OBJECT(AdBase, Component)
public:
    // Asks the service for one ad. A source enqueues itself again after each failure and each show.
    virtual void LoadAd(float maxDelay) = 0;
    // For saved keys.
    virtual std::string_view ProviderNameShort() const = 0;

    // Waits for its turn to load: all sources share one queue.
    void EnqueueLoad();

    void Init(const AdPlacementData& placement);
    const AdPlacementData& Data() const { return data; }

    int ShowCount() const { return showCount; }
    void SetShowCount(int value);
    // The ready source with the greatest is shown: the revenue that it promises, of which each show takes a little.
    float ShowSequencer() const { return showSequencer; }

    // What each kind of source calls by a name of its own.
    virtual bool IsAdReady() const = 0;
    virtual bool IsAdLoading() const = 0;

protected:
    virtual void Init() = 0;
    void CountShow() { SetShowCount(showCount + 1); }

    // A load that failed lately counts as one that runs, so that managers leave the source alone.
    bool HasFailedLately() const;
    void RetryAfterFailure();
    // After a show.
    void LoadNext();

    AdPlacementData data;
    int64_t lastRequest = -1;  // the second of the last failed one

private:
    void EnqueueLoadIn(float seconds);

    int showCount = 0;
    float showSequencer = 0;
};
