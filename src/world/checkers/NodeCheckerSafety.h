#pragma once

#include "world/checkers/NodeCheckerBase.h"

// The cell lies in no safety zone, or in the object's own among others.
class NodeCheckerSafety : public NodeCheckerBase {
    OBJECT(NodeCheckerSafety, NodeCheckerBase)
public:
    bool IsAvailable(IMapObject& mapObject, Node& node) const override;
};
