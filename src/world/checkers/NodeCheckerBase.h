#pragma once

#include "engine/object/Type.h"
#include "world/map/INodeChecker.h"

// A rule of placement that data can name; the game's stand in data/components/ComponentMapObject.json.
class NodeCheckerBase : public Object, public INodeChecker {
    OBJECT(NodeCheckerBase, Object)
};
