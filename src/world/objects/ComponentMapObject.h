#pragma once

#include "engine/system/Math.h"
#include "state/entities/ComponentController.h"
#include "world/checkers/NodeCheckerBase.h"

class EntityBase;
class EntityData;

// Gives an entity its place on the map. The entity's view carries a MapObject.
class ComponentMapObject : public ComponentController {
    OBJECT(ComponentMapObject, ComponentController)
public:
    ComponentMapObject() : ComponentController("MAP", "Map Object") {}

    // The rules of placement, from which each kind picks by its mask.
    std::vector<Owned<NodeCheckerBase>> NodeCheckers;

    // As the kind authors it; none without a kind, or for one without this component.
    static std::optional<Vector3> GetSize(const EntityData* kind);
    static std::optional<Vector3> GetSize(const EntityBase* entity);
    // That size, centred on the position.
    static std::optional<Bounds> GetBounds(const EntityData* kind, Vector3 position, bool flipped);
    static std::optional<Bounds> GetBounds(const EntityBase* entity, bool flipped);
};
