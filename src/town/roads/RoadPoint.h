#pragma once

#include "engine/object/Enum.h"
#include "engine/object/Ref.h"
#include "world/map/NodeArea.h"

namespace Engine {
class Sprite;
}
class RoadBase;

// The first four directions are bits, and a plain point has those of its neighbours. Left is the neighbour at +x, and
// Top the one at -z.
enum class RoadPointType {
    None,
    Left,
    Right,
    LineLR,
    Top,
    TurnLT,
    TurnRT,
    CrossRLT,
    Bottom,
    TurnLB,
    TurnRB,
    CrossRLB,
    LineUD,
    CrossLTB,
    CrossRTB,
    Cross4,
    CrossRailway,  // only authored
    CrossLeft,
    CrossRight,
    CrossTop,
    CrossBottom,  // a footpath on that rim of a street
    CrossLR,
    CrossTB  // a street along x, or along z, that a footpath crosses
};
ENUM(RoadPointType, None, Left, Right, LineLR, Top, TurnLT, TurnRT, CrossRLT, Bottom, TurnLB, TurnRB, CrossRLB, LineUD,
     CrossLTB, CrossRTB, Cross4, CrossRailway, CrossLeft, CrossRight, CrossTop, CrossBottom, CrossLR, CrossTB)

// How a road draws one type. The turns come first, then the flips.
struct RoadPointSettings {
    RECORD(RoadPointSettings)
    RoadPointType Type = RoadPointType::None;
    Ref<Engine::Sprite> sprite;  // seen from above: its right is +x, and its upper edge +z
    bool rotateRight = false;    // what was right comes to +z
    bool rotateLeft = false;     // what was right comes to -z
    bool flipX = false, flipY = false;
};

// One tile of a road, in the road's own grid. A road's lists share their points and see each other's changes.
class RoadPoint {
public:
    RECORD(RoadPoint)
    using Shared = std::shared_ptr<RoadPoint>;

    RoadPoint() = default;
    // The one that is nearest to a point of the ground; halfway, the one nearer to the road's object.
    RoadPoint(Vector3 worldPosition, RoadBase& road);
    RoadPoint(Vector2 point, RoadBase& road);
    RoadPoint(const RoadPoint& source, RoadBase* road);  // without a road, the source's

    Ref<RoadBase> Road;
    Vector2 Point;            // its centre, from the road's object: along x and along z
    bool IsCross = false;     // a footpath and a street meet here
    bool NotDeleted = false;  // authored for good: it is neither saved nor deleted
    RoadPointType Type = RoadPointType::None;

    Vector2 PointToWorld() const;
    Vector3 PointToWorld3D() const;
    void SetPointToWorld3D(Vector3 value);

    // Empty without a map, and beyond its edge.
    NodeArea GetPointNodes() const;
    bool NodesContainPoint(const RoadPoint& other) const;
    // In the road's own space.
    Rect GetPointRect() const;
    const RoadPointSettings& GetPointSetting(const std::vector<RoadPointSettings>& settings) const;

    // Whether a player may lay it: all of it on the map, on open land, and on nothing that stands there.
    bool IsAvailible() const;
    static bool IsNodeAvailiable(Node& node);
    // An entity has its place there, be it hidden or not yet shown.
    static bool IsEntitysPlace(Vector3 point);
};
