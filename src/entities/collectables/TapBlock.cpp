/*
 * Turns an entity's clickability off under the blocker's key and lifts that setting again on
 * destruction; without a map component it does nothing.
 */
#include "entities/collectables/TapBlock.h"

#include "state/entities/EntityBase.h"
#include "world/objects/ComponentMapObjectData.h"

TapBlock::TapBlock(const EntityBase& entity, const Object& blocker, uint8_t priority)
    : map(entity.GetData<ComponentMapObjectData>()), blocker(&blocker) {
    if (map) map->IsClickableSet(&blocker, false, priority);
}

TapBlock::~TapBlock() {
    if (map && blocker) map->IsClickableReset(blocker);
}
