#include "tourists/clickers/ClickerObjectBase.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/scene/Pool.h"

FIELDS(ClickerObjectBase)

Spawned<> ClickerObjectBase::PlayPuff(Vector3 position, std::string_view effectName) {
    constexpr float shortestLife = 4;
    Pool* pool = Pool::Find("particles");
    Spawned<> effect = pool ? pool->Spawn(effectName, position) : nullptr;
    if (!effect) return nullptr;

    float life = shortestLife;
    for (ParticleSystem* system : effect->GetComponentsBelow<ParticleSystem>(true)) {
        life = std::max(life, system->Duration() + system->MaxLifetime());
        if (!system->IsEmitting()) system->Play(WithChildren::No);
    }
    pool->Despawn(effect, life);
    return effect;
}
