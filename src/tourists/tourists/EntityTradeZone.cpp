/*
 * Keeps a spot fixed on the map and deaf to taps, and draws a new random point around it at each
 * call.
 */
#include "tourists/tourists/EntityTradeZone.h"

#include "core/geometry/ExVectors.h"
#include "engine/object/Fields.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityTradeZone)

void EntityTradeZone::Init() {
    constexpr uint8_t blockPriority = 100;
    Base::Init();
    map = GetData<ComponentMapObjectData>();
    if (!map) return;
    map->SetDraggable(false);
    map->IsClickableSet(this, false, blockPriority);
}

// Size() serves as the footprint without a map component.
Vector3 EntityTradeZone::PointWithin(float share) const {
    return ViewObjectWorldPosition() + ExVectors::RandomXZ(map ? map->MapSize() : Size(), -share, share);
}
