#pragma once

#include "presentation/mesh/TiledAreaBase.h"

class Area;
class Node;

// The highlight of the selected area. It keeps the meshes that it built last; scrolling and loading hide it.
class AreaSelection : public TiledAreaBase {
    OBJECT(AreaSelection, TiledAreaBase)
public:
    static constexpr size_t cacheSize = 5;

    // The newest; null when there is none.
    static AreaSelection* Instance() { return instance; }

    // None hides it.
    void ShowHighlight(Area* area);
    // Such a mesh isn't kept.
    void ShowHighlight(const std::vector<Node*>& nodes);
    // Also what is still being built.
    void HideHighlight();

    void ClearCache(int areaIndex);
    void ClearCache(SharedMesh mesh);

    using TiledAreaBase::SwitchMeshes;

private:
    void OnWake() override;
    void OnStart() override;
    void OnDestroy() override;
    void OnAreaUnlocked(Area& area, bool open);
    void MeshCalculated(const SharedMesh& mesh) override;
    void SwitchMeshes(SharedMesh next, SharedMesh previous) override;
    Routine FadeIn();
    static Routine FadeOut(Ref<MeshRenderer> copy);

    static inline Ref<AreaSelection> instance;

    std::vector<SharedMesh> areaMeshesSorted;  // by the area's index
    std::vector<SharedMesh> areaMeshes;        // the oldest first
    Ref<Area> currentlyApplied;
};
