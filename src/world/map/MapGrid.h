#pragma once

#include "engine/scene/Component.h"
#include "world/map/NodeArea.h"

// The lowest layer of Map: cells of one unit on the ground, around the map's object. A cell's x is the world's x,
// and its y the world's z. There are no cells until the map has started.
class MapGrid : public Component {
    OBJECT(MapGrid, Component)
public:
    // Authored kinds of ground, in cells. Where they overlap, the first of the list is applied last.
    struct Region {
        RECORD(Region)
        RectInt Rect{2, 2, 5, 5};
        Node::Tag Tags = Node::Tag::Normal;
    };

    using GridUpdateEventHandler = Event<Vector3 /*center*/, int /*width*/, int /*depth*/>;
    static inline GridUpdateEventHandler OnGridInitialized;
    // For those who come too late for the event. It stays true after the map is gone.
    static bool IsInitialized() { return isInitialized; }

    Vector2Int Size() const { return size; }
    Vector3 Center() const { return GetObject().Position() + halfGrid; }
    const std::vector<Region>& Regions() const { return regions; }
    // Gives a cell the tag of its regions again, whatever has been laid there.
    void RestoreTags(Node& node) const;

    // A point on a border belongs to the even cell.
    Vector2Int World2Map(Vector3 point) const;
    // The cell's centre, at height 0.
    Vector3 Map2World(Vector2Int cell) const { return Map2World(Vector2(cell)); }
    Vector3 Map2World(Vector2 cell) const { return {firstCentre.x + cell.x, 0, firstCentre.z + cell.y}; }
    Vector2Int Index2Map(int index) const { return {index % size.x, index / size.x}; }
    int Map2Index(Vector2Int cell) const { return cell.x + cell.y * size.x; }
    static bool IsInBounds(Vector2Int cell, Vector2Int size) { return RectInt{0, 0, size.x, size.y}.Contains(cell); }

    // Null outside the grid.
    Node* NodeAt(int index);
    Node* NodeAt(Vector2Int cell) { return IsInBounds(cell, size) ? NodeAt(Map2Index(cell)) : nullptr; }
    Node* NodeAt(int x, int y) { return NodeAt(Vector2Int(x, y)); }
    Node* NodeAt(Vector3 point) { return NodeAt(World2Map(point)); }

    // A box that only touches a cell doesn't cover it.
    NodeArea GetNodesInArea(const Bounds& bounds);
    NodeArea GetNodesInArea(RectInt area);
    // The ring around the covered cells, side by side, so each corner comes twice.
    std::vector<Node*> GetNodesAroundArea(const Bounds& bounds);

protected:
    void OnStart() override;

    // With both of its ends, and not cut to the grid.
    RectInt CellsBetween(Vector3 min, Vector3 max) const {
        return RectInt::Between(World2Map(min), World2Map(max) + 1);
    }

    // How the camera looks at the grid; zero without one.
    float cameraXKoef = 0;    // the tangent of its pitch
    float heightPerCell = 0;  // the height that hides one more cell, diagonally
    Vector3 awayVector;       // along the ground

private:
    void CreateNodes();
    void MeasureView();
    void BakeRegions();

    static inline const Vector3 halfGrid{0.5f, 0, 0.5f};
    static inline bool isInitialized = false;

    Vector2Int size{50, 50};
    std::vector<Region> regions;

    Vector3 firstCentre;
    std::vector<Node> mapGrid;
};
