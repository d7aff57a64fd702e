#pragma once

#include "engine/object/Ref.h"

class IMapObject;
class MapObject;
class NodeArea;

// While it exists, the map drags that site as befits a building that is being bought: lifting the finger places it
// without a question where it is shown. Where it can't stand it stays in the drag, since it has no place to be sent back
// to, and the player drags it on or gives it up.
class SiteDragRules : public Object {
public:
    explicit SiteDragRules(MapObject& site);

private:
    bool IsDragged() const;
    void TryCancel(bool& isAllowed, bool failedToAccept);
    void TellRefusal(bool isAsking);
    void Aim(IMapObject& object, Vector3& place);
    void Follow(IMapObject& object, const NodeArea& nodes, bool isAllowed);
    void NoConfirm(IMapObject& object, bool& showConfirm);
    void KeepPlace(IMapObject& object, bool& isAllowed);

    std::optional<Vector3> PlaceBeside(Vector3 place) const;
    std::optional<Vector3> PlaceUnderFinger() const;

    Ref<MapObject> site;
    Vector3 leftAt;  // by the finger
};
