/*
 * Keeps a table from map cell to area index, and answers from it which area a place belongs to and
 * where free ground is left. OnWake completes the lists and subscribes to the map; InitMap sizes
 * the table once the grid exists, and until then lookups give -1. Later changes of a cell go
 * through SetIndexOf, whose event keeps visibleNodes in step. Taps take another path: OnEmptyClick
 * finds the area, then raises OnAreaSelected or hides the highlight.
 */
#include "world/areas/AreaManager.h"

#include "camera/GameCamera.h"
#include "core/collections/ExList.h"
#include "core/geometry/ExBounds.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/entities/EntityPlacements.h"
#include "state/player/Player.h"
#include "world/areas/visuals/AreaPrefabBorders.h"
#include "world/areas/visuals/AreaSelection.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

FIELDS(AreaManager, CustomController, disableDragFromLockedAreas, maxID, allAreas, areas, blockers, areasOrdered)

// Two that meet only in a corner don't.
static bool ShareAnEdge(const Bounds& a, const Bounds& b) {
    // The smaller overlap may be a gap of up to the slack, the larger must be a real length.
    // Squares of 10 side by side overlap by 0 and 10 and pass; set corner to corner they give 0
    // and 0 and fail.
    constexpr float slack = 0.01f;
    Vector3 overlap = glm::min(a.Max(), b.Max()) - glm::max(a.Min(), b.Min());
    return std::min(overlap.x, overlap.z) > -slack && std::max(overlap.x, overlap.z) > slack;
}

static bool IsForSale(const Area* area) { return area && area->Mode == Area::AreaMode::Normal && !area->Unlocked(); }

// What stands on locked land takes no taps, and the ground behind a tree's crown may be another area's.
static Area* AreaOfTappedEntity() {
    const Ray ray = Map::PointerRay();
    Area* found = nullptr;
    float nearest = std::numeric_limits<float>::infinity();
    for (const MapObject* object : MapObject::ObjectList()) {
        if (!object || object->IsClickable()) continue;
        Area* area = AreaManager::FindArea(object->GetObject().Position());
        std::optional<float> distance = Map::GetBoundingBox(object).Entry(ray);
        // An object belongs to the area under its own position. Of those on land for sale, the one
        // whose box the ray enters first wins.
        if (!IsForSale(area) || !distance || *distance >= nearest) continue;
        found = area;
        nearest = *distance;
    }
    return found;
}

void AreaManager::OnWake() {
    instance = this;
    // A name that data got wrong has been logged, and left a gap.
    for (AreaList* list : {&allAreas, &areas, &blockers}) std::erase(*list, nullptr);
    // This and FindNeighbours use the lists without a null test, so the gaps must be gone by now.
    // areasOrdered keeps its gaps, since there the position is the index.
    OrderAreas();
    FindNeighbours();
    AreasUnlocked.reserve(allAreas.size());

    Map::OnClick.Add<&AreaManager::OnEmptyClick>(this);
    Map::OnGridInitialized.Add<&AreaManager::InitMap>(this);
    // Normal areas only, as in AreasUnlocked, so that AreaInfoByOrder can subtract this count from
    // that list's size.
    unlockedByDefaultCount = int(std::ranges::count_if(
        areas, [](const Area* area) { return area->UnlockedByDefault && area->Mode == Area::AreaMode::Normal; }));
    if (disableDragFromLockedAreas) Map::IsDragAllowed.Add<&AreaManager::VetoDrag>(this);
    Map::OnNodeAdd.Add<&AreaManager::OnNodeAdd>(this);
    Map::OnNodeRemove.Add<&AreaManager::OnNodeRemove>(this);
    OnAreaIndexChanged.Add<&AreaManager::OnNodeMoved>(this);
    controller = CustomController ? CustomController.Get() : this;
}

void AreaManager::InitMap(Vector3, int width, int depth) {
    // Each cell starts outside every area, and the nodes of an earlier grid are dropped before
    // Init.
    areaIndexes.assign(size_t(width * depth), -1);
    visibleNodes.Reset(size_t(maxID + 1), areaIndexes.size());
    for (Area* area : allAreas) {
        area->nodes.clear();
        area->Init();
    }
    // Looks places up in the cell table, so it has to wait until all areas have been through Init.
    FindOwnedEntities();
    InitAreaParts();
}

// What data leaves out

void AreaManager::OrderAreas() {
    // A larger maxID from data stays. Indexes 0 and 2 alone give a maxID of 2 and three slots,
    // with slot 1 null.
    for (const Area* area : allAreas) maxID = std::max(maxID, area->index);
    if (!areasOrdered.empty()) return;
    areasOrdered.resize(size_t(maxID + 1));
    for (Area* area : allAreas) {
        // The test for a negative index comes first because it guards the subscript. Of two areas
        // with the same index the first keeps the slot, and the second can't be found by index.
        if (area->index < 0 || areasOrdered[area->index]) Log::Error("An area needs an index of its own", area);
        else areasOrdered[area->index] = area;
    }
}

void AreaManager::FindNeighbours() {
    for (Area* area : allAreas) {
        // A list from data is kept as it is, so two areas need not name each other.
        if (!area->Neighbours.empty()) continue;
        for (Area* other : allAreas)
            if (other != area && ShareAnEdge(area->ZoneBorder(), other->ZoneBorder()))
                area->Neighbours.push_back(other);
    }
}

void AreaManager::FindOwnedEntities() {
    const std::vector<EntityPlacement> placements = EntityPlacements::Gather();
    for (Area* area : allAreas) {
        if (area->OwnedEntities) continue;
        area->ownsByPlace = true;
        // Set even when nothing stands on the area: an empty list differs from none, and another
        // InitMap then passes the area by.
        area->OwnedEntities.emplace();
        for (const EntityPlacement& placement : placements)
            if (FindArea(placement.Position) == area) area->OwnedEntities->push_back(placement.ID());
        area->RegisterEntities();
    }
}

void AreaManager::InitAreaParts() {
    for (Area* area : allAreas)
        for (AreaPrefab* part : area->GetObject().GetComponentsBelow<AreaPrefab>(true)) {
            part->Init(*area);
            if (auto* borders = dynamic_cast<AreaPrefabBorders*>(part)) borders->PlaceMissingFence();
        }
}

// Finding areas

std::vector<Area*> AreaManager::AreasInProgress() {
    std::vector<Area*> found;
    if (instance)
        for (Area* area : instance->allAreas)
            if (area->UnlockFinishTime() > 0) found.push_back(area);
    return found;
}

Area* AreaManager::operator[](int id) const { return ExList::Get(areasOrdered, id); }

bool AreaManager::GetAvailable(int index) {
    const Area* area = GetArea(index);
    return area && area->Unlocked() && area->Mode == Area::AreaMode::Normal;
}

bool AreaManager::GetUnlocked(int index) {
    const Area* area = GetArea(index);
    return !area || area->Unlocked();
}

int AreaManager::AreaGet(const Node* node) {
    return node && instance ? ExList::Get(instance->areaIndexes, node->NodeInGridIndex(), -1) : -1;
}

int AreaManager::AreaGet(Vector3 position) { return Map::Instance() ? AreaGet(Map::Instance()->NodeAt(position)) : -1; }

void AreaManager::AreaSet(std::span<Node* const> nodes, int id) {
    if (instance)
        for (Node* node : nodes) instance->SetIndexOf(*node, id);
}

void AreaManager::AreaSet(const Bounds& bounds, int id) {
    if (instance && Map::Instance())
        for (Node* node : Map::Instance()->GetNodesInArea(bounds)) instance->SetIndexOf(*node, id);
}

void AreaManager::SetIndexOf(Node& node, int id) {
    // Cells are ignored until InitMap has sized the table, and when they lie beyond it.
    if (!ExList::IsInRange(areaIndexes, node.NodeInGridIndex())) return;
    // The new index is stored before the event, so a listener that calls AreaGet already sees it
    // and learns the old one only from the argument. Setting the same index again raises nothing.
    int previous = std::exchange(areaIndexes[node.NodeInGridIndex()], id);
    if (previous != id) OnAreaIndexChanged(node, previous, id);
}

// Free ground

bool AreaManager::IsVisibilityAllowed(int index) const {
    const Area* area = (*this)[index];
    return area && area->Mode == Area::AreaMode::Normal;
}

void AreaManager::OnNodeAdd(Node& node, IMapObject&) { visibleNodes.Remove(AreaGet(&node), node); }

void AreaManager::OnNodeRemove(Node& node, IMapObject&) {
    // A cell can carry several objects and is free only when the last has gone. Locked Normal
    // areas are tracked too, so their free cells are known by the time they open.
    if (int index = AreaGet(&node); node.Count() == 0 && IsVisibilityAllowed(index)) visibleNodes.Add(index, node);
}

void AreaManager::OnNodeMoved(Node& node, int previous, int index) {
    visibleNodes.Remove(previous, node);
    if (IsVisibilityAllowed(index)) visibleNodes.Add(index, node);
}

Vector3 AreaManager::GetVisiblePoint() {
    // The area is drawn first and the cell after it, so a large area gets no more draws for its
    // size.
    return GetVisiblePoint(instance ? ExList::GetRandom(instance->AreasUnlocked) : nullptr);
}

Vector3 AreaManager::GetVisiblePoint(Area* area) {
    if (!area) return {};
    const Node* node = instance ? ExList::GetRandom(instance->visibleNodes.Of(area->Index())) : nullptr;
    return node ? node->WorldPosition() : ExBounds::GetRandomPoint(area->ZoneBorder(), true);
}

// Touches

void AreaManager::OnEmptyClick(SceneObject* target, bool clicksEnabled) {
    if (!clicksEnabled || !Player::IsAtHome()) return;
    // An area's bubble catches the finger, and is the very thing that asks for a tap.
    Area* area = target ? target->GetComponentAbove<Area>() : AreaOfTappedEntity();
    // Something that belongs to no area was hit: the highlight stays as it was.
    if (target && !area) return;
    if (!area) area = FindArea(GameCamera::PointMouse());
    if (IsForSale(area)) SelectArea(*area);
    else ShowHighlight(nullptr);
}

void AreaManager::VetoDrag(IMapObject& object, bool& isAllowed) {
    const Area* area = FindArea(object.GetSceneObject().Position());
    // Only ever set to false, so that another listener's veto stands. An object outside every area
    // can't be dragged either.
    if (!area || !area->Unlocked()) isAllowed = false;
}

void AreaManager::ShowHighlight(Area* area) {
    if (AreaSelection* selection = AreaSelection::Instance()) selection->ShowHighlight(area);
}

AreaInfoController* AreaManager::Controller() {
    // What SetController put in lasts until a manager wakes. Setting null makes the next call
    // choose again.
    if (!controller && instance) controller = instance->CustomController ? instance->CustomController.Get() : instance;
    return controller;
}

void AreaManager::FollowLoads() { Player::OnAfterLoaded.AddOnce<&AreaManager::CallAreasApplied>(); }

void AreaManager::LeaveLoadsIfUnheard() {
    // The hook on the loads goes with the last subscriber; the next Add puts it back.
    if (onAreasApplied.IsEmpty()) Player::OnAfterLoaded.Remove<&AreaManager::CallAreasApplied>();
}
