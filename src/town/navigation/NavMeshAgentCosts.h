#pragma once

#include "engine/scene/Component.h"

// Gives the agent beside it its own liking for some kinds of ground.
class NavMeshAgentCosts : public Component {
    OBJECT(NavMeshAgentCosts, Component)
public:
    struct CostOverride {
        RECORD(CostOverride)
        int AreaIndex = 0;
        float Cost = 1;
    };

    std::vector<CostOverride> costs;

    void OnStart() override;
};
