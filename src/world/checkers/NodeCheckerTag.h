#pragma once

#include "world/checkers/NodeCheckerBase.h"

// The cell's ground is of an allowed kind.
class NodeCheckerTag : public NodeCheckerBase {
    OBJECT(NodeCheckerTag, NodeCheckerBase)
public:
    bool IsAvailable(IMapObject& mapObject, Node& node) const override;

private:
    int32_t TagMask = -1;  // a bit for each Node::Tag: Normal 1, Blocked 2, Road 4, Path 8, Sidewalk 16
};
