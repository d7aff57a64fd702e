/*
 * Accepts a node by the category of the entity that stands on it.
 */
#include "world/checkers/NodeCheckerCategory.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "world/map/Node.h"
#include "world/objects/MapObject.h"

FIELDS(NodeCheckerCategory, AllowedCategories, AllowNoObject)

bool NodeCheckerCategory::IsAvailable(IMapObject&, Node& node) const {
    auto* standing = dynamic_cast<MapObject*>(node.GetObject());
    EntityBase* entity = standing ? standing->Entity() : nullptr;
    // An object that is no MapObject, or one without an entity, is treated like an empty cell, so
    // AllowNoObject decides.
    return entity ? std::ranges::count(AllowedCategories, entity->GetEntityData().Category()) > 0 : AllowNoObject;
}
