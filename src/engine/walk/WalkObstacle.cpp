/*
 * Keeps one list of the enabled obstacles and turns each one's box into a rectangle of mesh cells.
 * A changed rectangle is announced twice, as it was and as it is, so that listeners can renew both
 * places.
 */
#include "engine/walk/WalkObstacle.h"

#include "engine/object/Fields.h"
#include "engine/walk/WalkMesh.h"

namespace Engine {

FIELDS(WalkObstacle, center, size)

void WalkObstacle::OnEnable() { obstacles.push_back(this); }

void WalkObstacle::OnDisable() {
    std::erase(obstacles, this);
    // Forgotten, so that the first FollowAll after enabling takes it for moved and cuts again,
    // even where it stood before.
    placement.reset();
    SetCut({});
}

void WalkObstacle::FollowAll() {
    for (WalkObstacle* obstacle : obstacles) {
        const SceneObject& object = obstacle->GetObject();
        Bounds& box = obstacle->box;
        bool moved = std::exchange(obstacle->placement, object.PlacementVersion()) != object.PlacementVersion();
        if (!moved && box.center == obstacle->center && box.size == obstacle->size) continue;
        box = {obstacle->center, obstacle->size};
        obstacle->SetCut(WalkMesh::CellsOf(box.Transformed(object.LocalToWorld())));
    }
}

void WalkObstacle::SetCut(RectInt cells) {
    if (cells == cut) return;
    OnCutChanged(std::exchange(cut, cells));
    OnCutChanged(cut);
}

std::vector<RectInt> WalkObstacle::AllCuts() {
    std::vector<RectInt> cuts;
    for (WalkObstacle* obstacle : obstacles) cuts.push_back(obstacle->cut);
    return cuts;
}

}
