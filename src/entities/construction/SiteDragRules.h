#pragma once

#include "engine/object/Object.h"

class IMapObject;

// While it exists, the map drags as befits a building that is being bought: lifting the finger places it without a
// question, and where it can't stand it stays in the drag, since it has no place to be sent back to. It then moves to
// the nearest place with room for it, if possible one where it hides nothing, which the player may accept or not.
class SiteDragRules : public Object {
public:
    SiteDragRules();

private:
    void TryCancel(bool& isAllowed, bool failedToAccept);
    void GoWhereItFits(bool isAsking);
    void NoConfirm(IMapObject&, bool& showConfirm) { showConfirm = false; }
};
