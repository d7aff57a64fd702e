#pragma once

#include "engine/anim/Curve.h"
#include "presentation/drops/IDropAnimation.h"
#include "presentation/effects/SpawnableProp.h"
#include "ui/spaces/GUISpaces.h"

namespace Engine {
class ParticleSystem;
}

// A burst of an item's pictures, which leave the start one by one and are pulled to the end, the harder the older they
// are. A particle's death is its hit. All bursts share a budget: the more are flying, the fewer a new one gets.
class AttractedParticles : public SpawnableProp, public IDropAnimation {
    OBJECT(AttractedParticles, SpawnableProp)
public:
    using Place = std::optional<GUISpaces::MultispacePosition>;
    // The flag tells the burst's last particle.
    using ParticleHitDelegate = Callback<bool>;
    using StaticDelegate = Event<AttractedParticles&>;
    using StaticParticleHitDelegate = Event<AttractedParticles&, bool>;

    static inline StaticDelegate OnAnimationBegin, OnAnimationEnd;
    static inline StaticParticleHitDelegate OnAnimationHit;
    static inline StaticParticleHitDelegate& OnParticleHit = OnAnimationHit;

    // Of all bursts in flight.
    static int TotalParticles() { return totalParticles; }
    ParticleSystem* GetParticleSystem() const;
    ItemData* GetItem() const;

    // These give the number of particles. Without a start they come from the system's own shape; without an end
    // nothing pulls them, and there are no hits. A burst that is put away or restarted calls nothing any more.
    int Play(ItemData* kind, double amount, const SceneObject* start, const SceneObject* end, Callback<> onSpawn = {},
             ParticleHitDelegate onHit = {}, Callback<> onFinish = {});
    int Play(ItemData* kind, double amount, Place start, Place end, Callback<> onSpawn = {},
             ParticleHitDelegate onHit = {}, Callback<> onFinish = {});
    // To the target, else to the point of the world unless that is zero. The last hit is told even without particles.
    int Set(const SceneObject* target, Vector3 targetPosition, double amount, Callback<> onHit, Callback<> onLastHit,
            Callback<> onSpawn, float sizeFactor, int itemId);

    SceneObject& GameObject() const override { return GetObject(); }
    const DropAnimator::Settings* Settings() const override { return settings; }
    void SetSettings(const DropAnimator::Settings* rule) override { settings = rule; }
    // The indicator takes a step for each particle, and ends on what the player holds.
    void Play(ItemData* kind, double count, DisplayType, SceneObject* start, SceneObject* end,
              ResourceIndicator* indicator) override;

    void Despawn() override;

    void OnWake() override;
    void OnParentChanged() override { currentSpace = GUISpaces::GetSpace(&GetObject()); }
    void OnDisable() override { Cleanup(); }

private:
    int ParticlesFor(double amount) const;
    Vector3 GetPosition(GUISpaces::MultispacePosition& place) const;
    Routine EmissionRoutine(int count, Callback<> onSpawn);
    Routine AttractionRoutine(ParticleHitDelegate onHit, Callback<> onFinish);
    Routine DespawnRoutine(Callback<> onFinish);
    // False when there is nothing left to pull.
    bool Attract();
    void DeliverHits(const ParticleHitDelegate& onHit);
    void StepCounter();
    void EndCounter();
    void Cleanup();

    static inline int totalParticles = 0;

    Curve emissionDelayCurve;     // by the share that has left: 1 is the longest pause between two
    Curve attractionPowerCurve;   // by age, from 0.1 to 1.1: the share of its way that a particle goes in a frame
    Curve amountToParticleCount;  // by amounts above 10, of which 2000 is 1

    Ref<ParticleSystem> system;
    Ref<const DropAnimator::Settings> settings;
    CoordSpace currentSpace = CoordSpace::WorldSpace;

    Ref<ItemData> item;
    Ref<ResourceIndicator> counter;
    Place from, to;
    int targetParticleCount = 0, emittedCount = 0;
    int currentParticleCount = 0;  // emitted, and not yet counted as hits
    bool emissionRoutineDone = false;
    uint32_t burst = 0;  // another one after each clean-up, which a callback may cause in the middle of a routine
};
