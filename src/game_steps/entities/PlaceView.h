#pragma once

#include "state/entities/EntityBase.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

// Moves the entity, and the ground that it covers with it.
inline void PlaceView(EntityBase& entity, Vector3 worldPosition) {
    entity.SetViewObjectWorldPosition(worldPosition);
    auto* map = entity.GetData<ComponentMapObjectData>();
    if (MapObject* object = map ? map->GetMapObject() : nullptr) object->ApplyToMap();
}
