#pragma once

#include "world/checkers/NodeCheckerBase.h"

// Nothing else stands on the cell.
class NodeCheckerFree : public NodeCheckerBase {
    OBJECT(NodeCheckerFree, NodeCheckerBase)
public:
    bool IsAvailable(IMapObject& mapObject, Node& node) const override;
};
