/*
 * Builds a flat array of ground cells once at start, gives each its authored tag, and turns world
 * points, boxes and rectangles into cells. Lookups go through World2Map to a cell and from there
 * to an index, row by row. Callers get pointers into the array, so it must not grow or move after
 * OnStart.
 */
#include "world/map/MapGrid.h"

#include "camera/GroundGeometry.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"

FIELDS(MapGrid, size, regions)
FIELDS(MapGrid::Region, Rect, Tags)

// Any point has a cell, and no sum or difference of a few cells overflows.
static constexpr int farthestCell = 1 << 20;

void MapGrid::OnStart() {
    CreateNodes();
    MeasureView();
    BakeRegions();
    // Set before the event, so a subscriber that asks IsInitialized already hears yes.
    isInitialized = true;
    OnGridInitialized(Center(), size.x, size.y);
}

void MapGrid::CreateNodes() {
    // With the object at 0 and a size of 50 the first centre is 0.5 - 25 = -24.5, so the cells
    // fill -25 to 25.
    firstCentre = Center() - Vector3(size.x, 0, size.y) * 0.5f;
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x) {
            Vector2Int cell{x, y};
            mapGrid.emplace_back(cell, Map2Index(cell), Map2World(cell));
        }
}

void MapGrid::MeasureView() {
    const Camera* camera = GroundGeometry::GetCamera();
    if (!camera) camera = Camera::Main();
    if (!camera) return;
    const SceneObject& view = camera->GetObject();
    cameraXKoef = std::tan(glm::radians(view.Euler().x));
    heightPerCell = std::abs(cameraXKoef * std::numbers::sqrt2_v<float>);
    awayVector = Normalized(view.Forward() * Vector3(1, 0, 1));
}

void MapGrid::BakeRegions() {
    for (Node& node : mapGrid) RestoreTags(node);
}

void MapGrid::RestoreTags(Node& node) const {
    Node::Tag tags = Node::Tag::Normal;
    for (const Region& region : regions | std::views::reverse)
        if (region.Rect.Contains(node.Position())) tags = Node::TagsMerge(tags, region.Tags);
    node.SetTags(tags);
}

Vector2Int MapGrid::World2Map(Vector3 point) const {
    auto cell = [](float offset) { return Clamp(RoundTo(offset), -farthestCell, farthestCell); };
    return {cell(point.x - firstCentre.x), cell(point.z - firstCentre.z)};
}

Node* MapGrid::NodeAt(int index) { return index >= 0 && index < std::ssize(mapGrid) ? &mapGrid[index] : nullptr; }

NodeArea MapGrid::GetNodesInArea(const Bounds& bounds) {
    // A box from -1 to 1 on a grid of 50 around 0 gives offsets 23.505 and 25.495, hence cells 24
    // and 25. Unshrunk, 25.5 would round to the even 26 and take a third cell.
    Bounds inner{bounds.center, bounds.size * 0.995f};
    return GetNodesInArea(CellsBetween(inner.Min(), inner.Max()));
}

NodeArea MapGrid::GetNodesInArea(RectInt area) {
    RectInt inside = RectInt::Between(glm::max(area.Min(), 0), glm::min(area.Max(), size));
    if (mapGrid.empty() || inside.width <= 0 || inside.height <= 0) return {};
    return {mapGrid.data(), size.x, inside};
}

std::vector<Node*> MapGrid::GetNodesAroundArea(const Bounds& bounds) {
    std::vector<Node*> ring;
    NodeArea area = GetNodesInArea(bounds);
    if (area.IsEmpty()) return ring;

    RectInt cells = area.Cells();
    ring.reserve(size_t(2 * (cells.width + cells.height) + 8));
    Vector2Int corner = cells.Min() - 1;
    for (Vector2Int direction : {Vector2Int{1, 0}, {0, 1}, {-1, 0}, {0, -1}}) {
        // Both ends of a side are visited, so a 2 by 2 area gives four runs of 4 cells, the 16
        // reserved above.
        int steps = (direction.x ? cells.width : cells.height) + 1;
        for (int step = 0; step <= steps; ++step)
            if (Node* node = NodeAt(corner + direction * step)) ring.push_back(node);
        corner += direction * steps;
    }
    return ring;
}
