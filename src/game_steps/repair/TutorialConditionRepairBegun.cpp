/*
 * Looks at the first target on each update and completes once it isn't an untouched ruin.
 */
#include "game_steps/repair/TutorialConditionRepairBegun.h"

#include "engine/object/Fields.h"
#include "entities/repair/ComponentRepairableData.h"
#include "entities/repair/EntityRepairable.h"

FIELDS(TutorialConditionRepairBegun)
CONSTANTS(TutorialConditionRepairBegun, Name)

static bool IsUntouchedRuin(const EntityBase& entity) {
    // An EntityRepairable is judged by its own state alone. Other entities are judged by their
    // repair data, and without any they count as no ruin.
    if (auto* ruin = dynamic_cast<const EntityRepairable*>(&entity)) return !ruin->IsRepaired() && !ruin->IsRepairing();
    auto* data = entity.GetData<ComponentRepairableData>();
    return data && data->NeedsRepair() && !data->IsRepairing();
}

void TutorialConditionRepairBegun::StageUpdate() {
    // Skips empty references; if nothing is left, the condition completes.
    auto first = std::ranges::find_if(Targets(), &Ref<EntityBase>::Get);
    if (first == Targets().end() || !IsUntouchedRuin(**first)) Complete();
}
