/*
 * Leaves the answer to the node, telling it which object is asking.
 */
#include "world/checkers/NodeCheckerFree.h"

#include "engine/object/Fields.h"
#include "world/map/Node.h"

FIELDS(NodeCheckerFree)

bool NodeCheckerFree::IsAvailable(IMapObject& mapObject, Node& node) const { return node.IsFree(&mapObject); }
