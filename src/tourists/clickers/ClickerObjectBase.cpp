#include "tourists/clickers/ClickerObjectBase.h"

#include "engine/object/Fields.h"
#include "presentation/effects/EffectsImplementation.h"

FIELDS(ClickerObjectBase)

Spawned<> ClickerObjectBase::PlayPuff(Vector3 position, std::string_view effectName) {
    return EffectsImplementation::SpawnEffect(position, effectName);
}
