/*
 * Pairs each template with one instance and with the live list of its spawn points, and plays the
 * instance whenever its own timer is due. Templates arrive through CheckSystem, from the walk in
 * OnEnable or from the event.
 */
#include "presentation/effects/GlobalParticleManager.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Random.h"

FIELDS(GlobalParticleManager::SystemSettings, System, Intervals, IntervalKoef)
FIELDS(GlobalParticleManager, systems)

void GlobalParticleManager::OnEnable() {
    // Subscribed before the walk, so that a template first registered while the walk makes its
    // copies is reported too.
    GlobalParticleSpawner::OnSystemRegistered.AddOnce<&GlobalParticleManager::CheckSystem>(this);
    // By index: a copy may bring spawn points of its own.
    const auto& known = GlobalParticleSpawner::Get();
    for (size_t i = 0; i < known.size(); ++i)
        if (known[i].System) CheckSystem(*known[i].System);
}

void GlobalParticleManager::OnDisable() {
    GlobalParticleSpawner::OnSystemRegistered.Remove<&GlobalParticleManager::CheckSystem>(this);
}

void GlobalParticleManager::CheckSystem(ParticleSystem& system) {
    size_t index = 0;
    while (index < systems.size() && systems[index].System != &system) ++index;
    if (index == systems.size()) systems.push_back({.System = &system});
    // A new entry is due at 0, and so plays in the next frame.
    timers.resize(systems.size());

    systems[index].Spawners = &GlobalParticleSpawner::Get(system);
    // After a disable and enable the instance is still there and is used again.
    if (systems[index].Instance) return;
    ParticleSystem& instance = Instantiate(system, &GetObject());
    instance.GetObject().SetLocalPosition({});
    systems[index].Instance = &instance;
}

void GlobalParticleManager::OnFrame() {
    timer += Clock::Delta();
    for (size_t i = timers.size(); i-- > 0;)
        if (timer >= timers[i]) timers[i] = timer + PlayOnce(systems[i]);
}

float GlobalParticleManager::PlayOnce(const SystemSettings& entry) {
    const float pause = Random::Range(entry.Intervals.x, entry.Intervals.y);
    const int count = entry.Instance && entry.Spawners ? int(entry.Spawners->size()) : 0;
    if (count == 0) return pause;
    entry.Instance->GetObject().SetPosition((*entry.Spawners)[size_t(Random::Range(0, count))]->Position());
    entry.Instance->Play();
    // With a pause of 2, 4 spawn points and a factor of 0.5, the result is halfway between 2 and
    // 0.5: 1.25 seconds.
    return Lerp(pause, pause / float(count), entry.IntervalKoef);
}
