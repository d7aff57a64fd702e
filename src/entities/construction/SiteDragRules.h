#pragma once

#include "engine/object/Object.h"

class IMapObject;
class NodeArea;

// While it exists, the map drags as befits a building that is being bought: lifting the finger places it without a
// question, there or a little beside, and an animal in its yard. Where it can't stand it stays in the drag, since it
// has no place to be sent back to, and the player drags it on or gives it up.
class SiteDragRules : public Object {
public:
    SiteDragRules();

private:
    void TryCancel(bool& isAllowed, bool failedToAccept);
    void TellRefusal(bool isAsking);
    void Follow(IMapObject& site, const NodeArea& nodes, bool isAllowed);
    void TakeHold(IMapObject& site);
    void NoConfirm(IMapObject& site, bool& showConfirm);
    void KeepPlace(IMapObject& site, bool& isAllowed);
    void BringHome(IMapObject& site, bool& isFine);
    static std::optional<Vector3> PlaceInYard(IMapObject& site, Vector3 from);

    static std::optional<Vector3> PlaceUnderFinger(IMapObject& site, Vector3 finger);

    Vector3 leftAt;                  // by the finger, or by the map that he scrolled
    bool isCarried = true;           // by the finger; later the map may bring it along
    std::optional<Vector3> letGoAt;  // where the finger lifted, until its place is decided
};
