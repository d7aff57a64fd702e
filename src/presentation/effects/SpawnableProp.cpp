/*
 * Tells the subscribers first and then returns the object to its pool; unless overridden, the
 * duration is one frame.
 */
#include "presentation/effects/SpawnableProp.h"

#include "engine/object/Fields.h"

FIELDS(SpawnableProp)

void SpawnableProp::Despawn() {
    onDespawn.CallAndClear();
    if (pool) pool->Despawn(&GetObject());
}

Routine SpawnableProp::ExpireRoutine() {
    co_await DurationRoutine();
    Despawn();
}

Routine SpawnableProp::DurationRoutine() { co_await NextFrame(); }
