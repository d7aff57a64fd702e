#include "game_steps/targets/TutorialActionSimulateClick.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(TutorialActionSimulateClick)
CONSTANTS(TutorialActionSimulateClick, Name)

// A tap may refill the list, and move the script on.
void TutorialActionSimulateClick::Begin() {
    const uint32_t begun = Phase();
    for (const EntityBase* entity : TargetList(Targets()))
        if (auto* map = entity ? entity->GetData<ComponentMapObjectData>() : nullptr) map->OnObjectSelect();
    if (IsStillIn(begun)) Complete();
}
