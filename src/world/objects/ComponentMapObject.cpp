/*
 * Looks up the authored size of a kind and builds bounds from it, so it also works for something
 * not yet built. The versions for an entity pass on its kind, and an empty result travels through
 * each step.
 */
#include "world/objects/ComponentMapObject.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "world/map/MapPlacement.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(ComponentMapObject, NodeCheckers)

std::optional<Vector3> ComponentMapObject::GetSize(const EntityData* kind) {
    auto* data = kind ? kind->GetData<ComponentMapObjectData>() : nullptr;
    return data ? data->KindSize() : std::nullopt;
}

std::optional<Vector3> ComponentMapObject::GetSize(const EntityBase* entity) {
    return entity ? GetSize(&entity->GetEntityData()) : std::nullopt;
}

std::optional<Bounds> ComponentMapObject::GetBounds(const EntityData* kind, Vector3 position, bool flipped) {
    std::optional<Vector3> size = GetSize(kind);
    if (!size) return std::nullopt;
    return Bounds{position, MapPlacement::Flipped(*size, flipped)};
}

std::optional<Bounds> ComponentMapObject::GetBounds(const EntityBase* entity, bool flipped) {
    // Only the position is the entity's own: a custom size is ignored, and the flip is the
    // caller's.
    return entity ? GetBounds(&entity->GetEntityData(), entity->ViewObjectPosition(), flipped) : std::nullopt;
}
