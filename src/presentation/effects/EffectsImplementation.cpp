/*
 * Once Init has subscribed, each request of Effects spawns a pooled effect that is booked for its
 * return straight away.
 */
#include "presentation/effects/EffectsImplementation.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Pool.h"
#include "presentation/effects/Effects.h"

static constexpr float LeastLifetime = 4;

static void Answer(Vector3 position, std::string_view name) { EffectsImplementation::SpawnEffect(position, name); }

void EffectsImplementation::Init() { Effects::OnEffectRequested.AddOnce<&Answer>(); }

Spawned<> EffectsImplementation::SpawnEffect(Vector3 position, std::string_view effectName,
                                             std::optional<float> seconds) {
    Pool& pool = Pool::Get("particles");
    Spawned<> effect = pool.Spawn(effectName, position);
    if (!effect) return nullptr;
    // The longest system decides, with 4 seconds as the least: one that runs 3 seconds with
    // particles living up to 2 keeps the effect for 5.
    float lifetime = LeastLifetime;
    for (ParticleSystem* system : effect->GetComponentsBelow<ParticleSystem>(true)) {
        lifetime = std::max(lifetime, system->Duration() + system->MaxLifetime());
        system->Play();
    }
    pool.Despawn(effect, seconds.value_or(lifetime));
    return effect;
}
