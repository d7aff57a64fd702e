/*
 * Covers the areas of one state with a single mesh. An unlocking event or a direct call leads to
 * Recalculate, which gathers the nodes of the chosen areas, widened if ExpandSelection asks for
 * it, sorts them, drops repeats and passes them on to be built.
 */
#include "world/areas/visuals/AreaOverlay.h"

#include "engine/object/Fields.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"

FIELDS(AreaOverlay, InvertSelection, ExpandSelection)

void AreaOverlay::OnWake() {
    Base::OnWake();
    Area::OnGlobalUnlocked.Add<&AreaOverlay::RecalculateSoon>(this);
    Map::OnGridInitialized.Add<&AreaOverlay::UpdateGrid>(this);
}

// Areas tell their states in bursts.
void AreaOverlay::RecalculateSoon() {
    // Each event cancels the wait begun by the one before, so a burst ends in one recalculation,
    // two frames after its last event.
    StopAllRoutines();
    StartRoutine(WaitAndRecalculate());
}

Routine AreaOverlay::WaitAndRecalculate() {
    co_await NextFrame();
    co_await NextFrame();
    Recalculate();
}

void AreaOverlay::Recalculate() {
    const AreaManager* manager = AreaManager::Instance();
    Map* map = Map::Instance();
    if (!manager || !map) return;

    std::vector<Node*> nodes;
    for (Area* area : manager->Areas()) {
        const bool isOpen = area->UnlockedByDefault || area->Unlocked();
        if (area->Mode != Area::AreaMode::Normal || isOpen == InvertSelection) continue;
        if (ExpandSelection == 0) {
            std::ranges::copy(area->Nodes(), std::back_inserter(nodes));
        } else {
            // With ExpandSelection 1 an area of 6 by 4 is searched as 8 by 6.
            Vector3 size = area->Size + Vector3(2 * ExpandSelection, 0, 2 * ExpandSelection);
            for (Node* node : map->GetNodesInArea(Map::GetBoundingBox(area->Center(), size, false)))
                nodes.push_back(node);
        }
    }
    // In this order the runs merge across the areas' borders.
    std::ranges::sort(nodes, {}, &Node::NodeInGridIndex);
    // Widened areas can overlap and give a node twice. Since unique drops only equal neighbours,
    // the sort has to come first.
    nodes.erase(std::ranges::unique(nodes).begin(), nodes.end());

    if (std::exchange(isInit, true)) ApplySoft(nodes);
    else Apply(nodes);
}
