/*
 * Sends particles from one place to another and reports their course to callbacks, static events
 * and a ResourceIndicator. Play clears the last burst, fixes the count and starts two routines:
 * one emits, the other pulls the particles and counts hits, or without an end just waits. Both
 * ways finish in DespawnRoutine, which puts the object away. Cleanup changes the burst number, by
 * which a routine notices after a callback that it is outdated.
 */
#include "ui/drops/AttractedParticles.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "ui/counters/ResourceIndicator.h"

FIELDS(AttractedParticles, emissionDelayCurve, attractionPowerCurve, amountToParticleCount)

namespace {

constexpr double MostShownOneByOne = 10, LargestAmount = 2000, ParticleBudget = 15;
constexpr float LongestPause = 0.05f, ShortestPause = 0.002f;

AttractedParticles::Place Following(const SceneObject* object) {
    return object ? AttractedParticles::Place(std::in_place, object) : std::nullopt;
}

}

ParticleSystem* AttractedParticles::GetParticleSystem() const { return system; }
ItemData* AttractedParticles::GetItem() const { return item; }

void AttractedParticles::OnWake() {
    SpawnableProp::OnWake();
    system = &GetObject().GetOrAddComponent<ParticleSystem>();
    OnParentChanged();
}

// Starting

int AttractedParticles::ParticlesFor(double amount) const {
    amount = std::abs(amount);
    // Small amounts get one particle for each whole unit, whatever the budget: 7 gives 7, and 0.5
    // gives none.
    if (amount <= MostShownOneByOne) return int(amount);
    const float wanted = amountToParticleCount.Evaluate(float(std::min(amount, LargestAmount) / LargestAmount));
    // With 15 already flying the factor is 15 / 30, so a wanted 20 becomes 10.
    return std::max(1, CeilTo(ParticleBudget / (totalParticles + ParticleBudget) * wanted));
}

int AttractedParticles::Play(ItemData* kind, double amount, const SceneObject* start, const SceneObject* end,
                             Callback<> onSpawn, ParticleHitDelegate onHit, Callback<> onFinish) {
    return Play(kind, amount, Following(start), Following(end), std::move(onSpawn), std::move(onHit),
                std::move(onFinish));
}

int AttractedParticles::Play(ItemData* kind, double amount, Place start, Place end, Callback<> onSpawn,
                             ParticleHitDelegate onHit, Callback<> onFinish) {
    // Comes before ParticlesFor, so that this object's last burst no longer takes from the budget.
    Cleanup();
    // No routine would run, and nothing give the particles back to the budget.
    if (!GetObject().IsActiveInScene()) return 0;
    item = kind;
    if (kind) system->SetSprite(kind->IconDrop());
    const int count = targetParticleCount = ParticlesFor(amount);
    totalParticles += count;
    from = start;
    to = end;
    // Started first, as it resets emissionRoutineDone, which the second routine reads to tell
    // whether more particles are coming.
    StartRoutine(EmissionRoutine(count, std::move(onSpawn)));
    OnAnimationBegin(*this);
    StartRoutine(to ? AttractionRoutine(std::move(onHit), std::move(onFinish)) : DespawnRoutine(std::move(onFinish)));
    return count;
}

int AttractedParticles::Set(const SceneObject* target, Vector3 targetPosition, double amount, Callback<> onHit,
                            Callback<> onLastHit, Callback<> onSpawn, float, int itemId) {
    Place end = Following(target);
    if (!end && targetPosition != Vector3()) end.emplace(targetPosition, CoordSpace::WorldSpace);
    // Serves both as the last hit and as the finish, so a burst without hits still tells it. The
    // copies share one flag, so it is told once.
    const Callback<> lastOnce([onLastHit, told = std::make_shared<bool>()] {
        if (!std::exchange(*told, true)) onLastHit();
    });
    return Play(ItemDatabase::Instance()[itemId], amount, Place(), end, std::move(onSpawn),
                ParticleHitDelegate([onHit, lastOnce](bool last) { (last ? lastOnce : onHit)(); }), lastOnce);
}

void AttractedParticles::Play(ItemData* kind, double count, DisplayType, SceneObject* start, SceneObject* end,
                              ResourceIndicator* indicator) {
    const double held = kind && PlayerItems::Current() ? PlayerItems::Current()->ItemCount(kind->id) : 0;
    const Callback<> step(this, [this] { StepCounter(); });
    // Without an end there are no hits, so the indicator takes its step as each particle spawns.
    const int particles = Play(kind, count, start, end, end ? Callback<>() : step,
                               {this, [this](bool) { StepCounter(); }}, {this, [this] { EndCounter(); }});
    if (!indicator) return;
    // Set after Play, whose Cleanup would end it at once. That Cleanup also ends this object's
    // earlier key, for which AnimationStart would throw. The emission waits for the end of the
    // frame before its first particle, so no step is missed.
    counter = indicator;
    indicator->AnimationStart(*this, held, particles);
    // Play has started no routine that could end the key.
    if (!GetObject().IsActiveInScene()) EndCounter();
}

void AttractedParticles::StepCounter() {
    if (counter) counter->AnimationStep(this);
}

void AttractedParticles::EndCounter() {
    // Cleared before the call, so that a listener that leads back here finds nothing to end.
    if (ResourceIndicator* ended = std::exchange(counter, nullptr)) ended->AnimationEnd(*this);
}

// Flying

Vector3 AttractedParticles::GetPosition(GUISpaces::MultispacePosition& place) const {
    const Vector3 position = place.GetPosition(currentSpace);
    return system->SimulatesInWorld() ? position : GetObject().ToLocal(position);
}

Routine AttractedParticles::EmissionRoutine(int count, Callback<> onSpawn) {
    const uint32_t own = burst;
    emissionRoutineDone = false;
    co_await EndOfFrame();
    system->Stop();
    system->SetRandomSeed(uint32_t(Random::Range(0, 100'000)));
    system->Clear();

    for (int i = 0; i < count; ++i) {
        if (from) system->EmitAt(GetPosition(*from));
        else system->Emit(1);
        ++emittedCount;
        ++currentParticleCount;
        onSpawn();
        // The callback may have cleaned up or restarted the burst, and a further particle would be
        // counted into the new one.
        if (burst != own) co_return;
        // Five particles have the shares 0, 0.25, 0.5, 0.75 and 1; the max avoids a division by 0
        // for a single one.
        const float share = float(i) / float(std::max(count - 1, 1));
        // A curve value of 0.5 waits 0.025 seconds; 0.02 would give 0.001, which is too short to
        // wait for, and the next particle follows at once.
        if (float pause = LongestPause * Clamp01(emissionDelayCurve.Evaluate(share)); pause > ShortestPause)
            co_await Seconds(pause);
    }
    emissionRoutineDone = true;
}

Routine AttractedParticles::AttractionRoutine(ParticleHitDelegate onHit, Callback<> onFinish) {
    while (Attract()) {
        DeliverHits(onHit);
        co_await EndOfFrame();
    }
    // Particles that died since the last round still have to be told.
    DeliverHits(onHit);
    co_await DespawnRoutine(onFinish);
}

bool AttractedParticles::Attract() {
    const std::span<Particle> particles = system->Particles();
    auto lives = [](const Particle& particle) { return particle.remainingLifetime > 0; };
    if (emissionRoutineDone && std::ranges::none_of(particles, lives)) return false;
    const Vector3 end = GetPosition(*to);
    // At a curve value of 0.25 a particle 8 units away moves 2, and then 1.5 of the 6 left.
    for (Particle& particle : particles)
        particle.position += (end - particle.position) * Clamp01(attractionPowerCurve.Evaluate(0.1f + particle.Age()));
    return true;
}

void AttractedParticles::DeliverHits(const ParticleHitDelegate& onHit) {
    // The dead are missing from the system's count: with 5 out and 3 left in it, two hits are due.
    while (currentParticleCount > system->ParticleCount()) {
        // In a long frame all that are out may die while more are still to come.
        const bool last = --currentParticleCount == 0 && emittedCount == targetParticleCount;
        onHit(last);
        OnAnimationHit(*this, last);
    }
}

// Ending

Routine AttractedParticles::DespawnRoutine(Callback<> onFinish) {
    const uint32_t own = burst;
    do co_await NextFrame();
    while (!emissionRoutineDone || system->IsAlive(WithChildren::No));
    // Children may outlive the system's own particles: the finish is told without waiting for
    // them, but the object is put away only after them.
    onFinish();
    OnAnimationEnd(*this);
    while (system->IsAlive()) co_await NextFrame();
    // A callback may have started a new burst, which must stay.
    if (burst == own) Despawn();
}

void AttractedParticles::Despawn() {
    Cleanup();
    SpawnableProp::Despawn();
    if (!pool) DropAnimator::DespawnParticleEffect(this);
}

void AttractedParticles::Cleanup() {
    ++burst;
    StopAllRoutines();
    if (system) system->Clear();
    // The count is zeroed next, so a second clean-up, as from OnDisable after Despawn, takes
    // nothing more from the total.
    totalParticles -= targetParticleCount;
    targetParticleCount = emittedCount = currentParticleCount = 0;
    item = nullptr;
    from = to = std::nullopt;
    EndCounter();
}
