/*
 * Finds a place for the effect, spawns it there for EffectSeconds, and completes without waiting
 * for it to end. When Place finds nothing, no effect is spawned but the script goes on.
 */
#include "game_steps/visuals/TutorialActionPlayEffect.h"

#include "engine/object/Fields.h"
#include "presentation/effects/EffectsImplementation.h"
#include "state/entities/EntityBase.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(TutorialActionPlayEffect, EffectName, atTarget, position, ChangeScale, Scale)
CONSTANTS(TutorialActionPlayEffect, Name)

static constexpr float EffectSeconds = 4;

std::string TutorialActionPlayEffect::Autoname() const {
    return "PlayEffect: " + EffectName + (atTarget ? " at target" : " at position");
}

void TutorialActionPlayEffect::Begin() {
    if (const std::optional<Vector3> place = Place()) {
        Spawned<> effect = EffectsImplementation::SpawnEffect(*place, EffectName, EffectSeconds);
        if (effect && ChangeScale) effect->SetLocalScale(Scale);
    }
    Complete();
}

std::optional<Vector3> TutorialActionPlayEffect::Place() {
    if (!atTarget) return position;
    if (const auto* entity = GetTarget<EntityBase>()) {
        const auto* map = entity->GetData<ComponentMapObjectData>();
        // Half the height is added along the up axis: a size of 3 lifts the effect by 1.5, and an
        // entity without map data gets no lift.
        return entity->ViewObjectWorldPosition() + AxisUp * (map ? map->GetSize(false).y / 2 : 0);
    }
    // Reached only without an entity target; the object's own position is used, with no lift.
    for (const SceneObject* object : UITargets())
        if (object) return object->Position();
    return {};
}
