#pragma once

#include "world/map/MapGrid.h"
#include "world/map/NodeVetoes.h"

// The layer of Map that stamps objects on the cells they cover or hide, and tells where one may stand. The static
// functions speak of the scene's map: without one nothing is free.
class MapPlacement : public MapGrid {
    OBJECT(MapPlacement, MapGrid)
public:
    // How far an object's box reaches below the ground.
    static constexpr float BoxSink = 0.2f;

    // One "no" keeps the object off the grid.
    static inline Hook<bool(IMapObject&)> CanAddObject;
    // A put raises OnObjectRemove first, also for an object that wasn't stamped.
    static inline Event<IMapObject&> OnObjectAdd, OnObjectRemove;
    // For each element.
    static inline Event<Node&, IMapObject&> OnNodeAdd, OnNodeRemove;
    static inline NodeVetoes IsNodeAvailable;

    // Stamps it where it stands, in place of its last stamp, whether it may stand there or not.
    void ObjectPut(IMapObject* object, int baseDepth = 0);
    // False only for null.
    bool ObjectRemove(IMapObject* object);
    // One more element, which leaves with the object's others.
    void ObjectAdd(IMapObject* object, Node* node, int depth, Node::PointTest collisionCheck = {});

    // What can be tapped at a point of the ground.
    using MapGrid::GetObject;
    IMapObject* GetObject(Vector3 position, int depth);
    std::vector<IMapObject*> GetObjects(Vector3 position, int depth);

    // The vetoes, then the object's own checkers.
    static bool NodeIsAvailable(IMapObject& object, Node& node);
    static bool CheckFreeSpace(IMapObject* object, Vector3 position);
    // The snapped position, or the first free one in rings around it; a radius below 1 follows from the footprint.
    // When nothing is free, the result is the snapped position.
    static bool FindFreeSpace(IMapObject* object, Vector3 position, Vector3& result, int radius = -1);

    // A flip swaps x and z, of a size or an offset.
    static Vector3 Flipped(Vector3 v, bool isFlipped) { return isFlipped ? Vector3(v.z, v.y, v.x) : v; }
    // Sizes are unflipped.
    static Bounds GetBoundingBox(Vector3 position, Vector3 size, bool isFlipped);
    static Bounds GetBoundingBox(const IMapObject* object, Vector3 position);
    static Bounds GetBoundingBox(const IMapObject* object);
    // Inside the grid, with the footprint on whole cells. The height stays.
    static Vector3 SnapToNavGrid(Vector3 position, Vector3 size, bool isFlipped);
    // Moves the object there.
    static Vector3 SnapToNavGrid(IMapObject* object);
    static bool IsWithinMapBorders(Vector3 position, Vector3 size, bool isFlipped);
    static bool IsWithinMapBorders(const IMapObject* object);

protected:
    void OnWake() override { instance = this; }
    static bool CheckFreeSpace(IMapObject& object, const NodeArea& nodes);

    static inline Ref<MapPlacement> instance;

private:
    void StampHiddenRows(IMapObject& object, RectInt cells, int baseDepth);
    int HiddenRows(Vector3 size) const;
    Node::Checker SilhouetteOf(const IMapObject& object) const;
    void SetNode(Vector2Int cell, IMapObject& object, int priority, const Node::Checker& checker);
    // How far from the map's position the centre of such a footprint can lie.
    Vector3 ReachOf(Vector3 footprint) const { return (Vector3(Size().x, 0, Size().y) - footprint) * 0.5f; }

    // By the object's id: a node for each of its elements.
    std::unordered_map<uint64_t, std::vector<Node*>> nodeLinks;
};
