/*
 * Marks the entity as temporary once the base has initialised it.
 */
#include "entities/repair/EntityTemporary.h"

#include "engine/object/Fields.h"

FIELDS(EntityTemporary)

void EntityTemporary::Init() {
    Base::Init();
    SetTemporary(true);
}
