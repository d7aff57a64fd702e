#pragma once

#include "engine/object/Object.h"

class IMapObject;
class Node;
class RoadBase;

// Where a new road may begin. It comes out of the shop as a building does, but lies on its own grid: a wide one fits
// only where the whole of a point is free.
class RoadPlacing : public Object {
public:
    explicit RoadPlacing(RoadBase& road);

    // Where it fits, or else the point that lies there.
    Vector3 NearestPlace(Vector3 worldPosition) const;

private:
    bool IsBeingBought(const IMapObject& object) const;
    bool FitsAt(Vector3 worldPosition) const;
    bool IsNodeAvailable(IMapObject& object, Node& node) const;
    void OnDragAimed(IMapObject& object, Vector3& place) const;

    RoadBase& road;
};
