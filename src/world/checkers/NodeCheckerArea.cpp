/*
 * Asks AreaManager whether the area of the node is available, and accepts each node when there is
 * no manager.
 */
#include "world/checkers/NodeCheckerArea.h"

#include "engine/object/Fields.h"
#include "world/areas/AreaManager.h"

FIELDS(NodeCheckerArea)

bool NodeCheckerArea::IsAvailable(IMapObject&, Node& node) const {
    return !AreaManager::Instance() || AreaManager::GetAvailable(ExAreas::AreaIndex(&node));
}
