/*
 * Spawns the named effect at scalableTransform, or else at its own object, for a fixed 4 seconds
 * however long its particles live, and with changeScale gives it the same local scale.
 */
#include "presentation/effects/EffectsEventHandler.h"

#include "engine/object/Fields.h"
#include "presentation/effects/EffectsImplementation.h"

FIELDS(EffectsEventHandler, changeScale, scalableTransform)
METHODS(EffectsEventHandler, Play)

void EffectsEventHandler::Play(std::string_view effectName) {
    constexpr float seconds = 4;
    const SceneObject& place = scalableTransform ? *scalableTransform : GetObject();
    Spawned<> effect = EffectsImplementation::SpawnEffect(place.Position(), effectName, seconds);
    if (effect && changeScale) effect->SetLocalScale(place.LocalScale());
}
