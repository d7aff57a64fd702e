#pragma once

#include "engine/walk/NavMeshCollector.h"

// Beside a MapNavigation: gives walking surfaces the cells that the roads have tagged, as its table has them.
class RoadNavigation : public NavMeshCollector {
    OBJECT(RoadNavigation, NavMeshCollector)
public:
    void Collect(std::vector<WalkSource>& sources, const WalkSurface& surface) override;
    void OnWake() override;
};
