/*
 * Tags the cells under street points as road or sidewalk, and keeps the crossing marks that depend
 * on the footpath. RefreshCrosses ties this together: types tell which points are straight, those
 * are tested against the footpath, then the mesh and the tags follow. SetTags fills the list of
 * sidewalk nodes and DeleteTags takes nodes out again, so a point's tags must be deleted while its
 * cells can still be found.
 */
#include "town/roads/Highway.h"

#include "engine/object/Fields.h"
#include "town/roads/Path.h"
#include "town/roads/RoadFlag.h"

FIELDS(Highway)

void Highway::OnWake() {
    Base::OnWake();
    instance = this;
}

bool Highway::IsStraight(const RoadPoint& point) {
    return point.Type == RoadPointType::LineLR || point.Type == RoadPointType::LineUD;
}

Vector3 Highway::GetNearestRoadPoint(Vector3 position, bool nonDeletedOnly) {
    Vector3 nearest = position;
    float least = std::numeric_limits<float>::infinity();
    if (instance)
        for (const auto& [key, point] : instance->Points()) {
            // The world's z is the y of this plane. Squared lengths order the same way as lengths,
            // so no root is taken.
            Vector2 way = point->PointToWorld() - Vector2(position.x, position.z);
            if (float distance = glm::dot(way, way); distance < least && (point->NotDeleted || !nonDeletedOnly)) {
                least = distance;
                nearest = point->PointToWorld3D();
            }
        }
    return nearest;
}

// A cell tagged as Path keeps that tag but still joins the list. Tags are set repeatedly, hence
// the test for a node that is already there.
void Highway::AddToSidewalk(Node& node) {
    if (node.Tags() != Node::Tag::Path) node.SetTags(Node::Tag::Sidewalk);
    if (!std::ranges::count(sidewalkNodes, &node)) sidewalkNodes.push_back(&node);
}

void Highway::SetTags(const RoadPoint& point) {
    NodeArea nodes = point.GetPointNodes();
    // A point that doesn't have all nine of its cells is left untagged, since the centre below is
    // counted from the lowest cell.
    if (nodes.Count() != 9) return;
    Vector2Int centre = nodes.Cells().Min() + 1;
    for (Node* node : nodes) {
        // A saved street may lie where none can be laid.
        if (!node->Walkable()) continue;
        // Runs from -1 to 1 on both axes. The cell at (1, 0) is road if a street point follows at
        // +CellWidth, otherwise sidewalk; the corner (1, 1) is sidewalk either way.
        Vector2Int side = node->Position() - centre;
        bool isCorner = side.x && side.y, isCentre = !side.x && !side.y;
        if (isCentre || (!isCorner && HasNeighbourAt(point, Vector2(side) * Vector2(CellWidth, CellHeight))))
            node->SetTags(Node::Tag::Road);
        else AddToSidewalk(*node);
    }
}

void Highway::DeleteTags(const RoadPoint& point) {
    for (Node* node : point.GetPointNodes()) std::erase(sidewalkNodes, node);
    Base::DeleteTags(point);
}

void Highway::ReCalPointTypes() {
    Base::ReCalPointTypes();
    for (const auto& [key, point] : Points()) {
        if (!point->IsCross) continue;
        bool alongX = int(point->Type) & int(RoadPointType::LineLR),
             alongZ = int(point->Type) & int(RoadPointType::LineUD);
        // A crossing joined along both axes is a junction and keeps the type from the base. One
        // joined along z alone becomes CrossTB; the others, even without neighbours, become
        // CrossLR.
        if (point->Type == RoadPointType::CrossRailway || (alongX && alongZ)) continue;
        point->Type = alongZ ? RoadPointType::CrossTB : RoadPointType::CrossLR;
    }
}

void Highway::RefreshCrosses() {
    ReCalPointTypes();
    if (Path* footpath = Path::Instance())
        for (const auto& [key, point] : Points()) {
            const NodeArea nodes = point->GetPointNodes();
            // A marked crossing no longer has a straight type, so its old mark counts as well.
            // Without a footpath cell on it the mark is dropped.
            point->IsCross = (point->IsCross || IsStraight(*point)) &&
                             std::any_of(nodes.begin(), nodes.end(), [footpath](const Node* node) {
                                 return bool(footpath->GetRoadPoint(node->WorldPosition()));
                             });
        }
    // Works out the types again, now with the new marks.
    ReBuild();
    for (const auto& [key, point] : Points()) SetTags(*point);
}

void Highway::RefreshFlags() {
    if (!CurrentPoint()) return;
    bool hasDirection = HaveNeiberhoods(*CurrentPoint());
    for (size_t i = 0; i < flags.size(); ++i) {
        flags[i]->GetObject().SetActive(i == 0 || !hasDirection);
        if (hasDirection) flags[i]->MoveToCenter();
        else flags[i]->MoveToDefault();
    }
}

void Highway::EditModeOff() {
    Base::EditModeOff();
    PathInside.clear();
}
