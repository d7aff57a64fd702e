#pragma once

#include "engine/scene/Component.h"
#include "engine/walk/WalkMesh.h"

namespace Engine {

class WalkSurface;

// Tells walking surfaces of ground, while it is enabled.
class NavMeshCollector : public Component {
    OBJECT(NavMeshCollector, Component)
public:
    static const std::vector<Ref<NavMeshCollector>>& ActiveModifiers() { return collectors; }

    virtual void Collect(std::vector<WalkSource>& sources, const WalkSurface& surface) = 0;
    bool AffectsAgentType(int agentType) const;

    // The surfaces that took its ground are built again before they are next used.
    Event<NavMeshCollector&> OnModified;
    void CallModified() { OnModified(*this); }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class WalkSurface;
    static inline std::vector<Ref<NavMeshCollector>> collectors;
    static inline Event<> OnListChanged;

    std::vector<int> affectedAgents{-1};  // -1 in the first place: all
};

}
