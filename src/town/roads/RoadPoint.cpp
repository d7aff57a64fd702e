/*
 * Ties the tiles of a road to its grid, to world positions and to the map's nodes. A point is
 * stored as an offset from the road's object, and its place in the world is worked out on demand,
 * so it follows the object. Whether a tile may be laid is asked of the whole tile first, then of
 * each node under it.
 */
#include "town/roads/RoadPoint.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/entities/PlayerEntities.h"
#include "town/roads/RoadBase.h"
#include "town/roads/RoadlessGround.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(RoadPointSettings, Type, sprite, rotateRight, rotateLeft, flipX, flipY)
FIELDS(RoadPoint, Point, IsCross, NotDeleted, Type)

namespace {

// To one decimal place, so that equal points have equal numbers.
float Snap(float offset, float cell) {
    float steps = std::abs(offset) / cell;
    // Halves go towards zero on both sides: with cells 2 wide, 3 is 1.5 steps, ceil(1.0) gives 1
    // and so 2, and -3 gives -2.
    float snapped = std::copysign(std::ceil(steps - 0.5f) * cell, offset);
    // Adding zero turns a minus zero, as from -0.4, into a plain one.
    return std::nearbyint(snapped * 10) / 10 + 0.f;
}

bool CarriesRoad(const IMapObject& object) { return object.GetSceneObject().GetComponentBelow<RoadBase>(true); }

bool IsBuiltOn(Node& node) {
    for (const Node::NodeElement& element : node.Objects())
        if (element.IsGroundLevel() && element.Object && !CarriesRoad(*element.Object)) return true;
    for (int depth = 0; depth < node.Count(); ++depth)
        if (const IMapObject* hides = node.GetObject(node.WorldPosition(), depth); hides && !CarriesRoad(*hides))
            return true;
    return false;
}

}

RoadPoint::RoadPoint(Vector3 worldPosition, RoadBase& road) : Road(&road) {
    Vector3 offset = worldPosition - road.GetObject().LocalPosition();
    Point = {Snap(offset.x, road.CellWidth), Snap(offset.z, road.CellHeight)};
}

RoadPoint::RoadPoint(Vector2 point, RoadBase& road) : Road(&road), Point(point) {}

RoadPoint::RoadPoint(const RoadPoint& source, RoadBase* road) : RoadPoint(source) {
    // The offset is kept, not the place: under a road that stands elsewhere the copy lies
    // elsewhere too.
    if (road) Road = road;
}

Vector2 RoadPoint::PointToWorld() const {
    Vector3 world = PointToWorld3D();
    return {world.x, world.z};
}

Vector3 RoadPoint::PointToWorld3D() const {
    Vector3 origin = Road->GetObject().LocalPosition();
    return {origin.x + Point.x, 0, origin.z + Point.y};
}

// Doesn't snap as the constructor does: the point is on the grid only if the value is.
void RoadPoint::SetPointToWorld3D(Vector3 value) {
    Vector3 offset = value - Road->GetObject().LocalPosition();
    Point = {offset.x, offset.z};
}

NodeArea RoadPoint::GetPointNodes() const {
    Map* map = Map::Instance();
    return map ? map->GetNodesInArea(Bounds{PointToWorld3D(), {Road->CellWidth, 1, Road->CellHeight}}) : NodeArea();
}

bool RoadPoint::NodesContainPoint(const RoadPoint& other) const {
    NodeArea nodes = GetPointNodes(), others = other.GetPointNodes();
    return !nodes.IsEmpty() && !others.IsEmpty() && nodes.Cells().Overlaps(others.Cells());
}

Rect RoadPoint::GetPointRect() const {
    Vector2 size{Road->CellWidth, Road->CellHeight};
    return {Point.x - size.x / 2, Point.y - size.y / 2, size.x, size.y};
}

const RoadPointSettings& RoadPoint::GetPointSetting(const std::vector<RoadPointSettings>& settings) const {
    auto found = std::ranges::find(settings, Type, &RoadPointSettings::Type);
    // An unlisted type gets the first setting, so the list must not be empty.
    return found == settings.end() ? settings.front() : *found;
}

bool RoadPoint::IsAvailible() const {
    NodeArea nodes = GetPointNodes();
    // A tile of 2 by 2 needs four nodes. Fewer, as at the map's rim, refuse it before all_of,
    // which would pass an empty area.
    return nodes.Count() == RoundTo(Road->CellWidth * Road->CellHeight) &&
           std::ranges::all_of(nodes.begin(), nodes.end(), [](Node* node) { return IsNodeAvailiable(*node); });
}

bool RoadPoint::IsNodeAvailiable(Node& node) {
    int area = ExAreas::AreaIndex(&node);
    // The sign of the area is tested before GetUnlocked is asked about it.
    return !IsBuiltOn(node) && area >= 0 && node.Walkable() && AreaManager::GetUnlocked(area) &&
           !RoadlessGround::Covers(node.WorldPosition()) && !IsEntitysPlace(node.WorldPosition());
}

// The grid doesn't know of what is hidden until its level.
bool RoadPoint::IsEntitysPlace(Vector3 point) {
    PlayerEntities* entities = PlayerEntities::Active();
    return entities && entities->GetEntity([point](EntityBase& entity) {
        auto* onMap = entity.GetData<ComponentMapObjectData>();
        if (!onMap || onMap->IsDynamic || entity.IsTemporary()) return false;
        // Twice the distance against the full size: with size 3, 1 away gives 2 < 3 and is taken,
        // while 1.5 away gives 3 and is free.
        Vector3 distance = glm::abs(entity.Position() - point) * 2.f, size = onMap->GetSize(true);
        return distance.x < size.x && distance.z < size.z;
    });
}
