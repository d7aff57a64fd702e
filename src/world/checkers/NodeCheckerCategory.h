#pragma once

#include "core/data/DatabaseCategory.h"
#include "world/checkers/NodeCheckerBase.h"

// An entity of an allowed category stands on the cell: for what is put on top of something.
class NodeCheckerCategory : public NodeCheckerBase {
    OBJECT(NodeCheckerCategory, NodeCheckerBase)
public:
    bool IsAvailable(IMapObject& mapObject, Node& node) const override;

private:
    std::vector<DatabaseCategory> AllowedCategories;
    bool AllowNoObject = false;  // the answer where none stands
};
