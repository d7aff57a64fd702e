#pragma once

#include "engine/system/Math.h"

class dtNavMesh;
class dtNavMeshQuery;
class dtObstacleAvoidanceQuery;
class dtQueryFilter;

namespace Engine {

// Kinds of ground are numbered. The game gives the others their meaning.
namespace WalkArea {
inline constexpr int Default = 0, NotWalkable = 1, Count = 16;
}

// A piece of ground. Where pieces overlap the later one counts, but nothing makes walkable what one of them forbids.
struct WalkSource {
    Bounds box;
    int area = WalkArea::Default;
};

// The polygons of flat ground at height 0, in small tiles that are built one by one, and the searches on them.
class WalkMesh {
public:
    static constexpr float CellSize = 0.25f;  // also how far its edges keep from what can't be walked
    static constexpr int LongestRoute = 512;  // in polygons
    static constexpr int MostCorners = 256;

    struct Place {
        uint32_t polygon = 0;
        Vector3 point;
    };

    // It has no polygons before the first Update.
    explicit WalkMesh(std::span<const WalkSource> sources);
    ~WalkMesh();

    // What a box covers, seen from above.
    static RectInt CellsOf(const Bounds& box);
    // An obstacle has come or gone there.
    void MarkStale(RectInt cells);
    bool IsStale() const { return !staleTiles.empty(); }
    // Builds the stale tiles, and tells how many those were. Places and routes found before may be void afterwards.
    int Update(std::span<const RectInt> obstacles);

    std::optional<Place> FindNearest(Vector3 point, float within, const dtQueryFilter& filter) const;
    // The corners of the cheapest way, with both its ends. To a goal that is cut off it leads as near as it can.
    void FindRoute(Place from, Place goal, const dtQueryFilter& filter, std::vector<Vector3>& corners);
    // Where a short step ends, which a wall may turn aside.
    Vector3 Slide(Place from, Vector3 to, const dtQueryFilter& filter) const;

    dtObstacleAvoidanceQuery& Avoidance() const { return *avoidance; }

private:
    struct Patch {
        RectInt cells;
        int area;
    };

    std::vector<uint8_t> Paint(RectInt window, std::span<const RectInt> obstacles) const;
    void BuildTile(Vector2Int tile, std::span<const RectInt> obstacles);
    std::span<const uint32_t> Search(Place from, Place goal, const dtQueryFilter& filter);
    Place NearestSearched(Place from, Vector3 goal) const;
    std::optional<float> CostOfLine(Place from, Vector3 to, const dtQueryFilter& filter) const;

    std::vector<Patch> patches;
    Vector2Int firstCell, tileCount;
    std::set<int> staleTiles;
    std::unique_ptr<dtNavMesh> mesh;
    std::unique_ptr<dtNavMeshQuery> query;
    std::unique_ptr<dtObstacleAvoidanceQuery> avoidance;
    std::array<uint32_t, LongestRoute> polygons;
};

}
