#include "game_steps/repair/QuestLogicRepairEntitySecond.h"

#include "engine/object/Fields.h"
#include "entities/repair/ComponentRepairableData.h"
#include "state/entities/PlayerEntities.h"

FIELDS(QuestLogicRepairEntitySecond)
CONSTANTS(QuestLogicRepairEntitySecond, Name)

ComponentRepairableData* QuestLogicRepairEntitySecond::ExistingTarget() const {
    return ent ? ent->GetData<ComponentRepairableData>() : nullptr;
}

// Rather one that stands already: whichever he chose to repair, he isn't asked for a second.
EntityBase* QuestLogicRepairEntitySecond::FindTarget() const {
    if (const PlayerEntities* farm = PlayerEntities::Current(); farm && Target)
        for (EntityBase* entity : farm->GetEntities(Target.Get()))
            if (auto* repairable = entity->GetData<ComponentRepairableData>(); repairable && repairable->IsRepaired())
                return entity;
    return Base::FindTarget();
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
    if (!IsPlaying() || &entity.GetEntityData() != Target) return;
    ent = &entity;
    OnProgressUpdate();
    Complete();
}
