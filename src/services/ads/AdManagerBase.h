#pragma once

#include "engine/scene/Component.h"

class AdBase;
struct AdPlacementData;

// What the three managers of ads share: their sources, in the order of their placements, and keeping those loaded.
class AdManagerBase : public Component {
    OBJECT(AdManagerBase, Component)
protected:
    // Null for a placement without a class, or with one of another kind.
    template <class Source> Source* AddSource(const AdPlacementData& placement) {
        return static_cast<Source*>(AddSource(placement, Source::StaticType()));
    }
    const std::vector<Ref<AdBase>>& Sources() const { return sources; }
    bool IsAnyReady() const;
    // The last of those that are worth the most.
    template <class Source> Source* BestReady() const { return static_cast<Source*>(BestReady()); }

    // Loads what is neither ready nor loading. When all that isn't ready is loading, LoadAds is called once more later.
    // False when every source is ready, or there is none.
    bool LoadMissing();
    virtual void LoadAds() = 0;

private:
    AdBase* AddSource(const AdPlacementData& placement, const TypeInfo& kind);
    AdBase* BestReady() const;

    std::vector<Ref<AdBase>> sources;  // parts of this object, and gone only with it
    RoutineHandle pendingReload;
};
