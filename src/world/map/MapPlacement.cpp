/*
 * Records which objects stand on, or hide, which cells, and answers where an object may be placed.
 * ObjectPut clears an object's old cells, stamps its footprint and then the rows hidden behind it;
 * SetNode writes both the node and nodeLinks, by which ObjectRemove finds the cells again. For a
 * placement question a position becomes a box, then cells, and NodeIsAvailable judges them one by
 * one. Those questions change no cells, so an object that has moved must be put again.
 */
#include "world/map/MapPlacement.h"

#include "engine/object/Fields.h"
#include "world/map/IMapObjectDraggable.h"

FIELDS(MapPlacement)

namespace {

uint64_t IdOf(const IMapObject& object) { return Ref<IMapObject>(&object).Id(); }

Vector3 PositionOf(const IMapObject& object) { return object.GetSceneObject().Position(); }

// A little less than half, so that an edge on a border doesn't reach the next cell.
Vector3 HalfFootprint(const IMapObject& object) { return object.GetSize(true) * Vector3(0.495f, 0, 0.495f); }

Node::Checker Shared(Node::PointTest test) {
    return test ? std::make_shared<const Node::PointTest>(std::move(test)) : nullptr;
}

// An odd number of cells has its middle in a cell's centre, an even one on a border.
float SnapAxis(float value, float length) {
    // Length 3 at 4.7 gives 4.5, length 2 gives 5. This needs cell centres at halves in the world,
    // as an even map size around a whole position has them.
    return CeilTo(length) % 2 ? std::floor(value) + 0.5f : float(RoundTo(value));
}

// The sides left, right, front and back, each from its middle outward.
std::optional<Vector3> FindOnRing(IMapObject& object, Vector3 centre, int ring) {
    for (Vector3 side : {-AxisRight, AxisRight, -AxisForward, AxisForward}) {
        Vector3 along = side.x != 0 ? AxisForward : AxisRight;
        for (int way : {1, -1})
            for (int step = way > 0 ? 0 : 1; step <= ring; ++step) {
                Vector3 candidate = centre + side * float(ring) + along * float(way * step);
                // A footprint that hangs over the edge is judged by its cells inside, and would pass.
                if (MapPlacement::IsWithinMapBorders(candidate, object.GetSize(false), object.IsFlipped()) &&
                    MapPlacement::CheckFreeSpace(&object, candidate))
                    return candidate;
            }
    }
    return std::nullopt;
}

}

void MapPlacement::ObjectPut(IMapObject* object, int baseDepth) {
    // Removal comes first, so a repeated put leaves no old cells behind, and an object that is
    // dynamic or refused ends up off the grid.
    if (!ObjectRemove(object) || object->IsDynamic() || !CanAddObject.All(true, *object)) return;

    Vector3 position = PositionOf(*object), half = HalfFootprint(*object);
    // Not cut to the grid, since StampHiddenRows needs the true far edge of a footprint that hangs
    // over.
    RectInt cells = CellsBetween(position - half, position + half);
    Node::Checker ground = Shared([stamped = Ref(object)](Vector3) { return !stamped->UnclickableByNode(); });
    for (Node* node : GetNodesInArea(cells)) SetNode(node->Position(), *object, baseDepth, ground);
    if (!object->UnclickableByNode()) StampHiddenRows(*object, cells, baseDepth);
    OnObjectAdd(*object);
}

// A tap on a roof meets the ground behind the building: the far row and the far column, moved away from the camera.
void MapPlacement::StampHiddenRows(IMapObject& object, RectInt cells, int baseDepth) {
    int rows = std::min(HiddenRows(object.GetSize(true)), Size().x + Size().y);
    // This return also guards SilhouetteOf, which divides by cameraXKoef: with no camera, or a
    // level one, HiddenRows gives 0.
    if (rows < 1) return;

    Node::Checker silhouette = SilhouetteOf(object);
    Vector2Int away(Sign(awayVector.x), Sign(awayVector.z)), low = cells.Min(), high = cells.Max() - 1;
    Vector2Int far{away.x > 0 ? high.x : low.x, away.y > 0 ? high.y : low.y};
    // With cells 10 to 11 both ways and away at (1, 1), row 1 marks (12, 12) and (11, 12), then
    // (12, 12) again and (12, 11).
    for (int row = 1; row <= rows; ++row) {
        Vector2Int shift = away * row;
        Vector2Int from = glm::min(high, Size() - 1 - shift), to = glm::max(low, -shift);  // what lands on the grid
        for (int x = from.x; x >= to.x; --x) SetNode(Vector2Int(x, far.y) + shift, object, baseDepth + row, silhouette);
        for (int y = from.y; y >= to.y; --y) SetNode(Vector2Int(far.x, y) + shift, object, baseDepth + row, silhouette);
    }
}

int MapPlacement::HiddenRows(Vector3 size) const {
    if (heightPerCell == 0) return 0;
    float spareDiagonal = std::hypot(std::fmod(1 - size.x, 1.f), std::fmod(1 - size.z, 1.f));
    // At a pitch of 45 degrees heightPerCell is 1.414, so a 2 by 2 footprint 3 high hides
    // CeilTo(2.12) = 3 rows; whole sizes leave no spare diagonal.
    return CeilTo((size.y - 0.5f * spareDiagonal * cameraXKoef) / heightPerCell);
}

// The point, slid back along the view by no more than the height covers, must land on the footprint.
Node::Checker MapPlacement::SilhouetteOf(const IMapObject& object) const {
    float reach = object.GetSize(true).y / cameraXKoef;
    return Shared(
        [position = PositionOf(object), half = HalfFootprint(object), away = awayVector, reach](Vector3 point) {
            // Height 3 at 45 degrees has a reach of 3. Seen along the diagonal, a point 2.5 off on
            // both axes slides back by 2.12 on each, leaving 0.38, inside a half of 0.99; from 3.5
            // it leaves 1.38 and misses.
            Vector3 offset = point - position;
            Vector3 aside = glm::abs(offset - away * Clamp(glm::dot(offset, away), -reach, reach));
            return aside.x <= half.x && aside.z <= half.z;
        });
}

void MapPlacement::SetNode(Vector2Int cell, IMapObject& object, int priority, const Node::Checker& checker) {
    Node* node = NodeAt(cell);
    if (!node) return;
    node->Add(object, priority, checker);
    nodeLinks[IdOf(object)].push_back(node);
    OnNodeAdd(*node, object);
}

void MapPlacement::ObjectAdd(IMapObject* object, Node* node, int depth, Node::PointTest collisionCheck) {
    if (!object || !node || !CanAddObject.All(true, *object)) return;
    SetNode(node->Position(), *object, depth, Shared(std::move(collisionCheck)));
    OnObjectAdd(*object);
}

bool MapPlacement::ObjectRemove(IMapObject* object) {
    if (!object) return false;
    // The links leave the map before the loop, so a subscriber that stamps cells meanwhile doesn't
    // alter the list being walked. A cell can be linked twice, as a far corner is, hence the event
    // waits for Remove's answer.
    if (auto links = nodeLinks.extract(IdOf(*object)))
        for (Node* node : links.mapped())
            if (node->Remove(*object)) OnNodeRemove(*node, *object);
    OnObjectRemove(*object);
    return true;
}

IMapObject* MapPlacement::GetObject(Vector3 position, int depth) {
    Node* node = NodeAt(position);
    return node ? node->GetObject(position, depth) : nullptr;
}

std::vector<IMapObject*> MapPlacement::GetObjects(Vector3 position, int depth) {
    Node* node = NodeAt(position);
    return node ? node->GetObjects(position, depth) : std::vector<IMapObject*>();
}

bool MapPlacement::NodeIsAvailable(IMapObject& object, Node& node) {
    if (!IsNodeAvailable.Allow(object, node)) return false;
    auto* draggable = dynamic_cast<IMapObjectDraggable*>(&object);
    return !draggable || std::ranges::all_of(draggable->GetNodeCheckers(), [&](const INodeChecker* checker) {
        return !checker || checker->IsAvailable(object, node);
    });
}

bool MapPlacement::CheckFreeSpace(IMapObject& object, const NodeArea& nodes) {
    // Emptiness needs its own test: all_of accepts an empty range, and a place wholly off the map
    // would pass as free.
    return !nodes.IsEmpty() && std::ranges::all_of(nodes, [&](Node* node) { return NodeIsAvailable(object, *node); });
}

bool MapPlacement::CheckFreeSpace(IMapObject* object, Vector3 position) {
    return object && instance && CheckFreeSpace(*object, instance->GetNodesInArea(GetBoundingBox(object, position)));
}

bool MapPlacement::FindFreeSpace(IMapObject* object, Vector3 position, Vector3& result, int radius) {
    if (!object) return false;
    Vector3 size = object->GetSize(false);
    // Written even when the search fails, which leaves the caller with the snapped but refused
    // place.
    result = SnapToNavGrid(position, size, object->IsFlipped());
    if (CheckFreeSpace(object, result)) return true;

    // The longer side less one, within 1 to 4: side 1 gives 1, side 4 gives 3, side 9 gives 4.
    if (radius < 1) radius = Clamp(TruncateTo(std::max(size.x, size.z)) - 1, 1, 4);
    for (int ring = 1; ring <= radius; ++ring)
        if (auto found = FindOnRing(*object, {result.x, 0, result.z}, ring)) {
            result = *found;
            return true;
        }
    return false;
}

Bounds MapPlacement::GetBoundingBox(Vector3 position, Vector3 size, bool isFlipped) {
    // The top stays at position.y + size.y while the bottom goes BoxSink below the position.
    return {position + AxisUp * ((size.y - BoxSink) * 0.5f), Flipped(size, isFlipped) + AxisUp * BoxSink};
}

Bounds MapPlacement::GetBoundingBox(const IMapObject* object, Vector3 position) {
    return object ? GetBoundingBox(position, object->GetSize(false), object->IsFlipped()) : Bounds();
}

Bounds MapPlacement::GetBoundingBox(const IMapObject* object) {
    return object ? GetBoundingBox(object, PositionOf(*object)) : Bounds();
}

Vector3 MapPlacement::SnapToNavGrid(Vector3 position, Vector3 size, bool isFlipped) {
    Vector3 footprint = Flipped(size, isFlipped);
    if (instance) {
        Vector3 centre = instance->GetObject().Position(), reach = instance->ReachOf(footprint);
        for (int axis : {0, 2})
            position[axis] = Clamp(position[axis], centre[axis] - reach[axis], centre[axis] + reach[axis]);
    }
    return {SnapAxis(position.x, footprint.x), position.y, SnapAxis(position.z, footprint.z)};
}

Vector3 MapPlacement::SnapToNavGrid(IMapObject* object) {
    if (!object) return {};
    Vector3 snapped = SnapToNavGrid(PositionOf(*object), object->GetSize(false), object->IsFlipped());
    // Moves the object but lays no cells, which is ObjectPut's part.
    object->GetSceneObject().SetPosition(snapped);
    return snapped;
}

bool MapPlacement::IsWithinMapBorders(Vector3 position, Vector3 size, bool isFlipped) {
    // Without a map no place is within borders, so FindOnRing finds nothing either.
    if (!instance) return false;
    Vector3 distance = glm::abs(position - instance->GetObject().Position());
    Vector3 reach = instance->ReachOf(Flipped(size, isFlipped));
    return distance.x <= reach.x && distance.z <= reach.z;
}

bool MapPlacement::IsWithinMapBorders(const IMapObject* object) {
    return object && IsWithinMapBorders(PositionOf(*object), object->GetSize(false), object->IsFlipped());
}
