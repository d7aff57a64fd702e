#pragma once

#include "engine/scene/Pool.h"

// The base of what comes out of a pool and puts itself back.
class SpawnableProp : public Component, public ISpawnable {
    OBJECT(SpawnableProp, Component)
public:
    // Raised by the next Despawn only: subscribe again after each spawn.
    Event<> onDespawn;

    void OnSpawned(Pool& from) override { pool = &from; }
    virtual void Despawn();

    // Despawns it when DurationRoutine is over.
    virtual Routine ExpireRoutine();
    virtual Routine DurationRoutine();

protected:
    Ref<Pool> pool;
};
