#include "services/ads/AdLoadingQueue.h"

#include "core/time/Delay.h"
#include "services/ads/AdBase.h"

void AdLoadingQueue::Enqueue(AdBase* source) {
    if (!source || std::ranges::count(LoadingQueue, source, &Ref<AdBase>::Get)) return;
    LoadingQueue.push_back(source);
    if (!ActiveRoutine) ActiveRoutine = Delay::Coroutine(LoadOneByOne());
}

// On the service's object, so that it outlives the sources.
Routine AdLoadingQueue::LoadOneByOne() {
    constexpr float longestDelay = 5, secondsBetween = 1.5f;
    for (co_await NextFrame(); !LoadingQueue.empty(); co_await Seconds(secondsBetween)) {
        const Ref<AdBase> source = LoadingQueue.front();
        LoadingQueue.erase(LoadingQueue.begin());
        Delay::Call(Callback<>([source] {
            if (source) source->LoadAd(longestDelay);
        }));
    }
    ActiveRoutine = {};  // who enqueues from now on needs another
}
