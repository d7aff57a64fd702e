#pragma once

#include "world/checkers/NodeCheckerBase.h"

// The cell lies in no safety zone, or the object has one itself, or was picked up from there.
class NodeCheckerSafety : public NodeCheckerBase {
    OBJECT(NodeCheckerSafety, NodeCheckerBase)
public:
    bool IsAvailable(IMapObject& mapObject, Node& node) const override;
};
