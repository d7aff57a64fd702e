/*
 * Turns off clicks on its own map object at priority 5, and is destroyed when a callback passes
 * true; false changes nothing.
 */
#include "entities/repair/EntityZoneHider.h"

#include "engine/object/Fields.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityZoneHider)
METHODS(EntityZoneHider, Suicide)

void EntityZoneHider::Init() {
    constexpr uint8_t blockPriority = 5;
    if (auto* onMap = GetData<ComponentMapObjectData>()) onMap->IsClickableSet(this, false, blockPriority);
}

void EntityZoneHider::Suicide(bool really) {
    if (really) Destroy();
}
