/*
 * Turns boxes of ground into a tiled Detour mesh and answers searches on it. The constructor makes
 * patches of cells from the sources and marks their tiles stale; Update then has BuildTile paint
 * each stale tile cell by cell and send it through Recast into polygons. FindNearest gives the
 * places that FindRoute and Slide start from. FindRoute searches polygons, falls back to the
 * nearest point reached, and straightens the result into corners. The searches share one query and
 * one polygon buffer, so a route search overwrites what the last one left.
 */
#include "engine/walk/WalkMesh.h"

#include "engine/system/Log.h"

#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/DetourNode.h>
#include <recastnavigation/DetourObstacleAvoidance.h>
#include <recastnavigation/Recast.h>

namespace Engine {

namespace {

// Small tiles are quick to build again, and keep polygons small, without which the search misjudges costs.
constexpr int TileCells = 16;
// A tile is built with this much of its neighbours, so that their edges meet.
constexpr int BorderCells = 3;
constexpr int MostPolygonsInTile = 256, MostSearchNodes = 16384, MostAvoided = 8;
// Every span is the one cell below height 0, under an open sky.
constexpr float CellHeight = 1;
constexpr int Headroom = 2, Climb = 1;
constexpr float EdgeError = 0.9f;  // in cells

template <class T> std::unique_ptr<T, void (*)(T*)> Own(T* made, void (*release)(T*)) { return {made, release}; }

// The cheapest way runs along the very edge of a path. Plain ground reaches a cell into it, so that feet stay inside.
void WidenPlainGround(std::vector<uint8_t>& cells, int width) {
    constexpr uint8_t plain = WalkArea::Default + 1;
    // Read from a copy, or plain ground would creep on from cell to cell instead of stopping after
    // one.
    const std::vector<uint8_t> before = cells;
    for (size_t row = size_t(width), i = row + 1; i + row + 1 < cells.size(); ++i) {
        // Also skips 0, so plain ground doesn't spread onto cells without any.
        if (before[i] <= plain) continue;
        for (size_t middle : {i - row, i, i + row})
            if (before[middle - 1] == plain || before[middle] == plain || before[middle + 1] == plain) cells[i] = plain;
    }
}

}

WalkMesh::WalkMesh(std::span<const WalkSource> sources)
    : mesh(std::make_unique<dtNavMesh>()), query(std::make_unique<dtNavMeshQuery>()),
      avoidance(std::make_unique<dtObstacleAvoidanceQuery>()) {
    std::optional<RectInt> ground;
    for (const WalkSource& source : sources) {
        if (source.area < 0 || source.area >= WalkArea::Count) {
            Log::Error(Format("There is no walking area {0}", source.area));
            continue;
        }
        RectInt cells = patches.emplace_back(Patch{CellsOf(source.box), source.area}).cells;
        if (source.area == WalkArea::NotWalkable) continue;
        ground = ground ? RectInt::Between(glm::min(ground->Min(), cells.Min()), glm::max(ground->Max(), cells.Max()))
                        : cells;
    }
    if (ground) {
        firstCell = ground->Min();
        // Rounded up: 33 cells need 3 tiles.
        tileCount = (ground->Size() + TileCells - 1) / TileCells;
        MarkStale(*ground);
    }

    dtNavMeshParams layout{.orig = {float(firstCell.x) * CellSize, 0, float(firstCell.y) * CellSize},
                           .tileWidth = TileCells * CellSize,
                           .tileHeight = TileCells * CellSize,
                           .maxTiles = std::max(1, tileCount.x * tileCount.y),
                           .maxPolys = MostPolygonsInTile};
    // A 32 bit reference holds the tile, the polygon and at least 10 bits that tell old tiles from
    // new. With 8 bits for 256 polygons, init refuses more than 16384 tiles, which is a square of
    // 512 by 512.
    if (dtStatusFailed(mesh->init(&layout)) || dtStatusFailed(query->init(mesh.get(), MostSearchNodes)) ||
        !avoidance->init(MostAvoided, 1))
        throw std::runtime_error("The ground to walk on is too large");
}

// Here the Detour types are complete, which the unique pointers need to delete them.
WalkMesh::~WalkMesh() = default;

RectInt WalkMesh::CellsOf(const Bounds& box) {
    auto corner = [](Vector3 point) { return Vector2Int(RoundTo(point.x / CellSize), RoundTo(point.z / CellSize)); };
    return RectInt::Between(corner(box.Min()), corner(box.Max()));
}

void WalkMesh::MarkStale(RectInt cells) {
    if (cells.width <= 0 || cells.height <= 0) return;
    // A tile also paints BorderCells of its neighbours, so it changes with those. With firstCell
    // 0, a change in cell 14 marks tiles 0 and 1, as tile 1 is painted from cell 13 on.
    Vector2Int from = glm::max(cells.Min() - BorderCells - firstCell, 0) / TileCells;
    Vector2Int to = glm::min((cells.Max() + BorderCells - firstCell + TileCells - 1) / TileCells, tileCount);
    for (int y = from.y; y < to.y; ++y)
        for (int x = from.x; x < to.x; ++x) staleTiles.insert(y * tileCount.x + x);
}

// The obstacles must be all there are and not just the new ones, since a tile is painted from
// nothing.
int WalkMesh::Update(std::span<const RectInt> obstacles) {
    for (int tile : staleTiles) BuildTile({tile % tileCount.x, tile / tileCount.x}, obstacles);
    return int(std::exchange(staleTiles, {}).size());
}

// Row by row: 0 where nobody walks, else one more than the area.
std::vector<uint8_t> WalkMesh::Paint(RectInt window, std::span<const RectInt> obstacles) const {
    std::vector<uint8_t> cells(size_t(window.width * window.height), RC_NULL_AREA);
    auto fill = [&](RectInt rect, int value) {
        if (rect.width <= 0 || !rect.Overlaps(window)) return;
        Vector2Int from = glm::max(rect.Min(), window.Min()) - window.Min();
        Vector2Int to = glm::min(rect.Max(), window.Max()) - window.Min();
        for (int y = from.y; y < to.y; ++y)
            std::fill_n(&cells[size_t(y * window.width + from.x)], to.x - from.x, value);
    };
    for (const Patch& patch : patches)
        if (patch.area != WalkArea::NotWalkable) fill(patch.cells, patch.area + 1);
    // Before the holes are cut, so plain ground under one still counts as a neighbour.
    WidenPlainGround(cells, window.width);
    for (const Patch& patch : patches)
        if (patch.area == WalkArea::NotWalkable) fill(patch.cells, RC_NULL_AREA);
    for (RectInt obstacle : obstacles) fill(obstacle, RC_NULL_AREA);
    return cells;
}

void WalkMesh::BuildTile(Vector2Int tile, std::span<const RectInt> obstacles) {
    constexpr int side = TileCells + 2 * BorderCells;
    // addTile refuses a place that is taken, so the old tile goes first. If building fails, the
    // place stays empty.
    mesh->removeTile(mesh->getTileRefAt(tile.x, tile.y, 0), nullptr, nullptr);
    // The window is 22 cells wide: 16 of the tile's own and 3 on each side.
    Vector2Int corner = firstCell + tile * TileCells - BorderCells;
    std::vector<uint8_t> painted = Paint({corner.x, corner.y, side, side}, obstacles);
    Vector3 low{float(corner.x) * CellSize, -CellHeight, float(corner.y) * CellSize};
    Vector3 high{low.x + side * CellSize, CellHeight, low.z + side * CellSize};

    rcContext context(false);
    auto spans = Own(rcAllocHeightfield(), rcFreeHeightField);
    auto field = Own(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
    auto contours = Own(rcAllocContourSet(), rcFreeContourSet);
    auto shapes = Own(rcAllocPolyMesh(), rcFreePolyMesh);
    bool built = rcCreateHeightfield(&context, *spans, side, side, &low.x, &high.x, CellSize, CellHeight);
    for (int cell = 0; built && cell < side * side; ++cell)
        if (uint8_t area = painted[size_t(cell)])
            built = rcAddSpan(&context, *spans, cell % side, cell / side, 0, 1, area, Climb);
    // Erosion takes one cell from every edge, also from the window's own, which stays within the 3
    // border cells. The contours then leave the border out.
    built = built && rcBuildCompactHeightfield(&context, Headroom, Climb, *spans, *field) &&
            rcErodeWalkableArea(&context, 1, *field) && rcBuildRegionsMonotone(&context, *field, BorderCells, 0, 0) &&
            rcBuildContours(&context, *field, EdgeError, 0, *contours) &&
            rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *shapes);
    // A tile without ground is no failure.
    if (built && shapes->npolys == 0) return;

    // Undoes the one that Paint added: 5 becomes area 4 with flag 16, and 16 areas just fill the
    // 16 bits.
    for (int i = 0; built && i < shapes->npolys; ++i) shapes->flags[i] = uint16_t(1 << --shapes->areas[i]);
    dtNavMeshCreateParams made{};
    made.verts = shapes->verts;
    made.vertCount = shapes->nverts;
    made.polys = shapes->polys;
    made.polyFlags = shapes->flags;
    made.polyAreas = shapes->areas;
    made.polyCount = shapes->npolys;
    made.nvp = shapes->nvp;
    made.tileX = tile.x;
    made.tileY = tile.y;
    rcVcopy(made.bmin, shapes->bmin);
    rcVcopy(made.bmax, shapes->bmax);
    made.walkableHeight = Headroom * CellHeight;
    made.walkableRadius = CellSize;
    made.walkableClimb = Climb * CellHeight;
    made.cs = CellSize;
    made.ch = CellHeight;

    unsigned char* data = nullptr;
    int size = 0;
    // Once addTile succeeds the mesh owns data; otherwise it is freed below. A polygon's number
    // has to fit the bits that maxPolys set aside.
    if (built && made.polyCount <= MostPolygonsInTile && dtCreateNavMeshData(&made, &data, &size) &&
        dtStatusSucceed(mesh->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr)))
        return;
    dtFree(data);
    Log::Error(Format("The ground to walk on near {0}, {1} could not be built", low.x, low.z));
}

std::optional<WalkMesh::Place> WalkMesh::FindNearest(Vector3 point, float within, const dtQueryFilter& filter) const {
    // NaN and infinity find nothing.
    if (!std::isfinite(point.x + point.z)) return {};
    point.y = 0;
    // Most points lie on the mesh or close to it, and a wide search is dear.
    for (float reach = std::min(within, CellSize);; reach = std::min(within, reach * 4)) {
        // A reach of 16 is tried as 0.25, 1, 4 and 16.
        Place found;
        Vector3 extents{reach, CellHeight, reach};
        query->findNearestPoly(&point.x, &extents.x, &filter, &found.polygon, &found.point.x);
        // The query looks in a square, whose corners are farther than reach: with 1, a point 0.9
        // off along both axes is 1.27 away. It is left to the next reach.
        if (found.polygon && glm::distance(found.point, point) <= reach) return found;
        if (reach >= within) return {};
    }
}

std::span<const uint32_t> WalkMesh::Search(Place from, Place goal, const dtQueryFilter& filter) {
    int count = 0;
    query->findPath(from.polygon, goal.polygon, &from.point.x, &goal.point.x, &filter, polygons.data(), &count,
                    LongestRoute);
    // Keeps the way from being empty, since FindRoute reads its last polygon.
    if (count == 0) polygons[size_t(count++)] = from.polygon;
    return {polygons.data(), size_t(count)};
}

// A search that failed has been everywhere it could get.
WalkMesh::Place WalkMesh::NearestSearched(Place from, Vector3 goal) const {
    Place nearest = from;
    // The nodes are those of the last findPath, so this must follow Search directly. Each was
    // reached from the start, so a way there exists; they are numbered from 1.
    const dtNodePool& nodes = *query->getNodePool();
    for (int i = 1; i <= nodes.getNodeCount(); ++i) {
        Place place{nodes.getNodeAtIdx(unsigned(i))->id};
        query->closestPointOnPoly(place.polygon, &goal.x, &place.point.x, nullptr);
        if (glm::distance(place.point, goal) < glm::distance(nearest.point, goal)) nearest = place;
    }
    return nearest;
}

// None when a wall is in the way.
std::optional<float> WalkMesh::CostOfLine(Place from, Vector3 to, const dtQueryFilter& filter) const {
    dtRaycastHit hit{};
    query->raycast(from.polygon, &from.point.x, &to.x, &filter, DT_RAYCAST_USE_COSTS, &hit);
    // The library leaves t at its largest value when the line meets no wall.
    return hit.t >= 1 ? std::optional(hit.pathCost) : std::nullopt;
}

void WalkMesh::FindRoute(Place from, Place goal, const dtQueryFilter& filter, std::vector<Vector3>& corners) {
    std::span<const uint32_t> way = Search(from, goal, filter);
    if (way.back() != goal.polygon) {
        goal = NearestSearched(from, goal.point);
        way = Search(from, goal, filter);
    }

    // With a point wherever the area changes, so that each stretch has one cost.
    std::array<Vector3, MostCorners> points;
    std::array<dtPolyRef, MostCorners> entered;
    std::array<float, MostCorners> costs{};
    int count = 0;
    query->findStraightPath(&from.point.x, &goal.point.x, way.data(), int(way.size()), &points[0].x, nullptr,
                            entered.data(), &count, MostCorners, DT_STRAIGHTPATH_AREA_CROSSINGS);
    // Each is the total from the start: 2 at cost 1 and then 3 at cost 3 give 0, 2 and 11.
    for (int i = 1; i < count; ++i) {
        unsigned char area = WalkArea::Default;
        mesh->getPolyArea(entered[i - 1], &area);
        costs[i] = costs[i - 1] + glm::distance(points[i - 1], points[i]) * filter.getAreaCost(area);
    }

    // The search goes from edge to edge, and so bends around the corners of tiles on open ground. Those are cut off,
    // unless that is dearer. The library's own search at any angle cuts them whatever it costs.
    constexpr float rounding = 0.01f;
    corners.assign(1, from.point);
    for (int at = 0; at < count - 1; corners.push_back(points[at])) {
        // Tries the farthest point first and comes nearer while the line is blocked or costs over
        // 0.01 more than the route between. The next point needs no test, as the route itself goes
        // there, so each round moves on.
        int to = count - 1;
        while (to > at + 1 && CostOfLine({entered[at], points[at]}, points[to], filter).value_or(INFINITY) >
                                  costs[to] - costs[at] + rounding)
            --to;
        at = to;
    }
}

Vector3 WalkMesh::Slide(Place from, Vector3 to, const dtQueryFilter& filter) const {
    constexpr int mostCrossed = 16;
    dtPolyRef crossed[mostCrossed];
    int count = 0;
    // Stays the start if the query fails.
    Vector3 end = from.point;
    query->moveAlongSurface(from.polygon, &from.point.x, &to.x, &filter, &end.x, crossed, &count, mostCrossed);
    return {end.x, 0, end.z};
}

}
