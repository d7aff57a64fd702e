/*
 * Builds a walking mesh from the sources of the active collectors and renews it where obstacles
 * have changed. Events only drop the mesh or mark cells stale; the work waits for GetMesh, which
 * OnFrame calls once the obstacles have been followed. A build and an update each draw a new
 * version from one counter that all surfaces share.
 */
#include "engine/walk/WalkSurface.h"

#include "engine/object/Fields.h"
#include "engine/walk/WalkObstacle.h"

namespace Engine {

FIELDS(WalkSurface, agentType, defaultArea, areaCosts, collectsChildren, layers)

static std::vector<WalkSurface*> surfaces;
static uint64_t lastSurfaceVersion = 0;

WalkSurface* WalkSurface::For(int agentType) {
    // From the back, where the newest stands; null when no enabled surface has this type.
    for (size_t i = surfaces.size(); i-- > 0;)
        if (surfaces[i]->agentType == agentType) return surfaces[i];
    return nullptr;
}

void WalkSurface::OnEnable() {
    surfaces.push_back(this);
    NavMeshCollector::OnListChanged.AddOnce<&WalkSurface::DropMesh>(this);
    WalkObstacle::OnCutChanged.AddOnce<&WalkSurface::OnCutChanged>(this);
}

void WalkSurface::OnDisable() {
    std::erase(surfaces, this);
    DropMesh();
}

void WalkSurface::OnFrame() {
    WalkObstacle::FollowAll();
    GetMesh();
}

WalkMesh& WalkSurface::GetMesh() {
    if (!mesh) {
        // Brings the cuts up to date for the Update below; without a mesh, this surface has
        // nothing to mark yet.
        WalkObstacle::FollowAll();
        mesh = std::make_unique<WalkMesh>(CollectSources());
        version = ++lastSurfaceVersion;
    }
    if (mesh->IsStale()) {
        tilesBuilt += mesh->Update(WalkObstacle::AllCuts());
        version = ++lastSurfaceVersion;
    }
    return *mesh;
}

std::vector<WalkSource> WalkSurface::CollectSources() {
    std::vector<WalkSource> sources;
    for (NavMeshCollector* collector : NavMeshCollector::ActiveModifiers()) {
        const SceneObject& object = collector->GetObject();
        if (collectsChildren && !object.IsChildOf(GetObject())) continue;
        if (!layers.Has(object.GetLayer()) || !collector->AffectsAgentType(agentType)) continue;
        Guarded(collector, [&] { collector->Collect(sources, *this); });
        collector->OnModified.AddOnce<&WalkSurface::DropMesh>(this);
        followed.push_back(collector);
    }
    return sources;
}

void WalkSurface::DropMesh() {
    mesh.reset();
    for (NavMeshCollector* collector : std::exchange(followed, {}))
        if (collector) collector->OnModified.Remove<&WalkSurface::DropMesh>(this);
}

void WalkSurface::OnCutChanged(RectInt cells) {
    if (mesh) mesh->MarkStale(cells);
}

}
