#include "presentation/effects/EffectsImplementation.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Pool.h"
#include "presentation/effects/Effects.h"

static constexpr float LeastLifetime = 4;

void EffectsImplementation::Init() { Effects::OnEffectRequested.AddOnce<&SpawnEffect>(); }

void EffectsImplementation::SpawnEffect(Vector3 position, std::string_view effectName) {
    Pool& pool = Pool::Get("particles");
    Spawned<> effect = pool.Spawn(effectName, position);
    if (!effect) return;
    float lifetime = LeastLifetime;
    for (ParticleSystem* system : effect->GetComponentsBelow<ParticleSystem>(true)) {
        lifetime = std::max(lifetime, system->Duration() + system->MaxLifetime());
        system->Play();
    }
    pool.Despawn(effect, lifetime);
}
