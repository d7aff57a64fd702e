/*
 * Removes the entity targets that can't be tapped at this moment, along with null entries and
 * entities without map data, then updates the input restrictions to the shorter list.
 */
#include "game_steps/targets/TutorialActionDropUnclikable.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(TutorialActionDropUnclikable)
CONSTANTS(TutorialActionDropUnclikable, Name)

void TutorialActionDropUnclikable::Begin() {
    std::erase_if(Targets(), [](const EntityBase* entity) {
        auto* map = entity ? entity->GetData<ComponentMapObjectData>() : nullptr;
        return !map || !map->IsClickable();
    });
    InputRestrictions::UpdateRestrictions(TargetsKey());
    Complete();
}
