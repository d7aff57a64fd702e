/*
 * Waits for the repair of any entity of the target kind. FindTarget chooses the one whose repair
 * is furthest along, which the base then keeps in ent. The event listened to isn't tied to that
 * entity, so another of the same kind may complete the objective and takes its place in ent.
 */
#include "game_steps/repair/QuestLogicRepairEntitySecond.h"

#include "engine/object/Fields.h"
#include "entities/repair/ComponentRepairableData.h"
#include "state/entities/PlayerEntities.h"

FIELDS(QuestLogicRepairEntitySecond)
CONSTANTS(QuestLogicRepairEntitySecond, Name)

ComponentRepairableData* QuestLogicRepairEntitySecond::ExistingTarget() const {
    return ent ? ent->GetData<ComponentRepairableData>() : nullptr;
}

// Whichever he chose to repair, he isn't led to another one, nor asked for a second.
EntityBase* QuestLogicRepairEntitySecond::FindTarget() const {
    auto progress = [](const EntityBase* entity) {
        const auto* repair = entity->GetData<ComponentRepairableData>();
        if (!repair) return 0;
        // Tested from the furthest state down, so an entity to which several apply gets the
        // highest rank.
        return repair->IsRepaired() ? 3 : repair->IsRepairTimeout() ? 2 : repair->IsRepairing() ? 1 : 0;
    };
    const PlayerEntities* farm = PlayerEntities::Current();
    const auto all = farm && Target ? farm->GetEntities(Target.Get()).ToVector() : std::vector<EntityBase*>();
    // Ranks of 0, 2 and 1 choose the second entity. Equal ranks go to the first, and an empty list
    // gives the end, hence null.
    const auto furthest = std::ranges::max_element(all, {}, progress);
    return furthest == all.end() ? nullptr : *furthest;
}

bool QuestLogicRepairEntitySecond::Fits(const EntityData& kind) const {
    return kind.GetData<ComponentRepairableData>();
}

bool QuestLogicRepairEntitySecond::Fits(const EntityBase& entity) const {
    return entity.GetData<ComponentRepairableData>();
}

bool QuestLogicRepairEntitySecond::IsTargetRepaired() const { return ent && ExistingTarget()->IsRepaired(); }

void QuestLogicRepairEntitySecond::OnObjectiveStart() {
    if (IsTargetRepaired()) Complete();
    else Listen<&QuestLogicRepairEntitySecond::OnRepaired>(ComponentRepairable::OnRepaired);
}

void QuestLogicRepairEntitySecond::OnRepaired(EntityBase& entity) {
    // The event comes for other kinds as well, which are left out here.
    if (!IsPlaying() || &entity.GetEntityData() != Target) return;
    // Must come before the progress update, so that IsTargetRepaired looks at the entity that was
    // really repaired.
    ent = &entity;
    OnProgressUpdate();
    Complete();
}
