#include "world/checkers/NodeCheckerSafety.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "world/checkers/IMapObjectSafety.h"
#include "world/checkers/SafetyZones.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

FIELDS(NodeCheckerSafety)

// A ring may have come to lie over what stood there before, which must not lose its place by being picked up.
static bool WasPickedUpFrom(const IMapObject& object, const Node& node) {
    auto* placed = dynamic_cast<const MapObject*>(&object);
    // A new building's drag begins wherever the finger is.
    if (Map::DraggedObject() != &object || !placed || !placed->Entity() || placed->Entity()->IsTemporary())
        return false;
    const Bounds origin =
        Map::GetBoundingBox(Map::DraggedObjectPositionOrigin(), object.GetSize(false), Map::DraggedObjectFlipOrigin());
    const Vector3 offset = glm::abs(node.WorldPosition() - origin.center);
    return offset.x < origin.size.x / 2 && offset.z < origin.size.z / 2;
}

bool NodeCheckerSafety::IsAvailable(IMapObject& mapObject, Node& node) const {
    if (SafetyZones::GetSafetyObjects(&node).empty()) return true;
    auto* keeper = dynamic_cast<IMapObjectSafety*>(&mapObject);
    return (keeper && keeper->UseSafety()) || WasPickedUpFrom(mapObject, node);
}
