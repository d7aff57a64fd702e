/*
 * Uses the node's tag as a bit index: mask 5 admits tags 0 and 2.
 */
#include "world/checkers/NodeCheckerTag.h"

#include "engine/object/Fields.h"
#include "world/map/Node.h"

FIELDS(NodeCheckerTag, TagMask)

bool NodeCheckerTag::IsAvailable(IMapObject&, Node& node) const { return TagMask >> int(node.Tags()) & 1; }
