#pragma once

#include "world/checkers/NodeCheckerBase.h"

// The cell lies on the player's own land: in an open, Normal area. A scene without an AreaManager has no such rule.
class NodeCheckerArea : public NodeCheckerBase {
    OBJECT(NodeCheckerArea, NodeCheckerBase)
public:
    bool IsAvailable(IMapObject& mapObject, Node& node) const override;
};
