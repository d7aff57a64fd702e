/*
 * Keeps the same zones in two indexes, from object to cells and from cell to objects, so that
 * neither question needs a search of the map. The map's events drive it: a new grid empties both,
 * an added object records its ring, and a removed one is taken out again.
 */
#include "world/checkers/SafetyZones.h"

#include "world/checkers/IMapObjectSafety.h"
#include "world/map/Map.h"

void SafetyZones::Init() {
    Map::OnGridInitialized.AddOnce<&SafetyZones::Reset>();
    Map::OnObjectAdd.AddOnce<&SafetyZones::SafetyAdd>();
    Map::OnObjectRemove.AddOnce<&SafetyZones::SafetyRemove>();
}

void SafetyZones::Reset(Vector3, int width, int depth) {
    safetyZoneNodes.clear();
    objectsOnGrid.assign(size_t(width * depth), {});
}

std::vector<Node*> SafetyZones::GetSafetyNodes(const IMapObject* object) {
    std::vector<Node*> nodes;
    auto zone = safetyZoneNodes.find(Ref(object).Id());
    if (zone == safetyZoneNodes.end() || !Map::Instance()) return nodes;
    for (int index : zone->second) nodes.push_back(Map::Instance()->NodeAt(index));
    return nodes;
}

std::span<const Ref<IMapObject>> SafetyZones::GetSafetyObjects(const Node* node) {
    if (!node || node->NodeInGridIndex() >= std::ssize(objectsOnGrid)) return {};
    return objectsOnGrid[node->NodeInGridIndex()];
}

void SafetyZones::SafetyAdd(IMapObject& object) {
    auto* safety = dynamic_cast<IMapObjectSafety*>(&object);
    if (!safety || !safety->UseSafety() || !Map::Instance()) return;
    Ref<IMapObject> guard = &object;
    std::vector<int>& zone = safetyZoneNodes[guard.Id()];
    for (Node* node : Map::Instance()->GetNodesAroundArea(Map::GetBoundingBox(&object))) {
        int index = node->NodeInGridIndex();
        // An object added again without a removal gets no second entry, only the cells that are
        // new.
        if (std::ranges::count(zone, index)) continue;
        zone.push_back(index);
        objectsOnGrid[index].push_back(guard);
    }
}

void SafetyZones::SafetyRemove(IMapObject& object) {
    Ref<IMapObject> guard = &object;
    // Goes by the cells recorded at the adding, so it doesn't matter whether the object has moved
    // or flipped since.
    if (auto zone = safetyZoneNodes.extract(guard.Id()))
        for (int index : zone.mapped()) std::erase(objectsOnGrid[index], guard);
}
