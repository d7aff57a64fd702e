#include "game_steps/repair/QuestLogicRepairEntitySecond.h"

#include "engine/object/Fields.h"
#include "entities/repair/ComponentRepairableData.h"
#include "state/entities/PlayerEntities.h"

FIELDS(QuestLogicRepairEntitySecond)
CONSTANTS(QuestLogicRepairEntitySecond, Name)

ComponentRepairableData* QuestLogicRepairEntitySecond::ExistingTarget() const {
    return ent ? ent->GetData<ComponentRepairableData>() : nullptr;
}

EntityBase* QuestLogicRepairEntitySecond::FindTarget() const {
    EntityBase* repaired = repairedID ? PlayerEntities::Current()->GetEntityByID(repairedID) : nullptr;
    return repaired && &repaired->GetEntityData() == Target ? repaired : Base::FindTarget();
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
    else ComponentRepairable::OnRepaired.AddOnce<&QuestLogicRepairEntitySecond::OnRepaired>(this);
}

void QuestLogicRepairEntitySecond::OnEnd() {
    Base::OnEnd();
    ComponentRepairable::OnRepaired.Remove<&QuestLogicRepairEntitySecond::OnRepaired>(this);
}

void QuestLogicRepairEntitySecond::OnRepaired(EntityBase& entity) {
    if (!IsPlaying() || &entity.GetEntityData() != Target) return;
    ent = &entity;
    repairedID = entity.ID();
    Complete();
}

JsonObject QuestLogicRepairEntitySecond::Serialize() {
    JsonObject json = Base::Serialize();
    if (repairedID) json.Set("eId", repairedID);
    return json;
}

void QuestLogicRepairEntitySecond::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    repairedID = json.Get<EntityID>("eId", 0);
}
