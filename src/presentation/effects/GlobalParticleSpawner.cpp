/*
 * Files each enabled spawner under its template; a listing stays when its last spawner has gone.
 */
#include "presentation/effects/GlobalParticleSpawner.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"

FIELDS(GlobalParticleSpawner, System)

void GlobalParticleSpawner::OnEnable() {
    if (System) Register(*System).push_back(this);
}

void GlobalParticleSpawner::OnDisable() {
    if (List* list = System ? Find(*System) : nullptr) std::erase(*list, this);
}

GlobalParticleSpawner::List* GlobalParticleSpawner::Find(const ParticleSystem& system) {
    for (Listing& listing : EnabledSpawners)
        if (listing.System == &system) return &listing.Spawners;
    return nullptr;
}

GlobalParticleSpawner::List& GlobalParticleSpawner::Register(ParticleSystem& system) {
    if (List* known = Find(system)) return *known;
    // A deque doesn't move its elements when it grows at the end, so pointers to this list stay
    // good.
    List& list = EnabledSpawners.emplace_back(Listing{&system}).Spawners;
    // Raised once the listing exists, so that a listener's Get finds it.
    OnSystemRegistered(system);
    return list;
}
