/*
 * Creates ad sources as components of the manager's own object, picks the one to show, and queues
 * loads for those that have nothing ready.
 */
#include "services/ads/AdManagerBase.h"

#include "engine/object/Fields.h"
#include "services/ads/AdBase.h"

FIELDS(AdManagerBase)

AdBase* AdManagerBase::AddSource(const AdPlacementData& placement, const TypeInfo& kind) {
    const TypeInfo* type = placement.wrapperType.Type();
    // The kind is checked first because the cast below, and the one in the header's template, rely
    // on it.
    if (!type || !type->create || !type->IsA(kind)) return nullptr;
    return sources.emplace_back(static_cast<AdBase*>(GetObject().AddComponent(*type)));
}

bool AdManagerBase::IsAnyReady() const { return std::ranges::any_of(sources, &AdBase::IsAdReady); }

AdBase* AdManagerBase::BestReady() const {
    AdBase* best = nullptr;
    for (AdBase* source : sources)
        if (source->IsAdReady() && (!best || source->ShowSequencer() >= best->ShowSequencer())) best = source;
    return best;
}

bool AdManagerBase::LoadMissing() {
    constexpr float reloadSeconds = 45;
    bool missing = false, enqueued = false;
    for (AdBase* source : sources) {
        if (source->IsAdReady()) continue;
        missing = true;
        if (source->IsAdLoading()) continue;
        source->EnqueueLoad();
        enqueued = true;
    }
    // Reached when the missing sources all claim to be loading, so no new request went out. The
    // handle keeps repeated calls from stacking timers.
    if (missing && !enqueued && !pendingReload)
        pendingReload = CallTimeout(
            [this] {
                // Cleared first, so that LoadAds can set the next timer.
                pendingReload = {};
                LoadAds();
            },
            reloadSeconds);
    return missing;
}
