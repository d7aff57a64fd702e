/*
 * Stores the owner before it calls the virtual Init, which may already need it.
 */
#include "world/areas/visuals/AreaPrefab.h"

#include "engine/object/Fields.h"
#include "world/areas/Area.h"

FIELDS(AreaPrefab, Owner)
FIELDS(AreaPrefabPlane, Img, Spacing)

void AreaPrefab::Init(Area& owner) {
    Owner = &owner;
    Init();
}
