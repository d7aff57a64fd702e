#pragma once

#include "engine/walk/NavMeshCollector.h"

namespace Engine {

// The ground on which the agents of one type walk: what the collectors give, less the obstacles. It is built in its
// first frame and after a collector has come, gone or changed; around an obstacle only the nearest tiles are.
class WalkSurface : public Component {
    OBJECT(WalkSurface, Component)
public:
    // The newest that is enabled.
    static WalkSurface* For(int agentType);

    int agentType = 0;
    int defaultArea = WalkArea::Default;  // for a collector's plain ground
    // Of a unit of way, by area, for agents that have no cost of their own. None is below 1.
    std::vector<float> areaCosts;

    // Up to date with the collectors, and with the obstacles as they stood at its turn in the frame.
    WalkMesh& GetMesh();
    // Differs, also between surfaces, whenever polygons were exchanged.
    uint64_t Version() const { return version; }
    int TilesBuilt() const { return tilesBuilt; }

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    std::vector<WalkSource> CollectSources();
    void DropMesh();
    void OnCutChanged(RectInt cells);

    bool collectsChildren = false;  // only the collectors at and below its object, instead of all
    LayerMask layers = LayerMask::Everything();

    std::unique_ptr<WalkMesh> mesh;
    std::vector<Ref<NavMeshCollector>> followed;
    uint64_t version = 0;
    int tilesBuilt = 0;
};

}
