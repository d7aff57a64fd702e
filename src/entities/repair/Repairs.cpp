/*
 * Hooks the repairs into three moments, namely before a load, when news of a level is gathered and
 * when a starting level is reached, and tells whether an entity is at home. Install has to run
 * before these events for its handlers to take part.
 */
#include "entities/repair/Repairs.h"

#include "economy/shop/NewsReport.h"
#include "entities/repair/ComponentRepairableData.h"
#include "entities/repair/EntityRepairable.h"
#include "state/entities/PlayerEntities.h"
#include "state/player/Player.h"
#include "state/player/StartingLevel.h"

namespace {

const UnlockConditionQuests* ConditionOfComponent(const EntityBase& entity) {
    auto* data = entity.GetData<ComponentRepairableData>();
    return data && data->IsRepairable() ? data->RepairedRequired() : nullptr;
}

bool OpensAt(EntityBase& entity, int level) {
    const UnlockConditionQuests* condition = ConditionOfComponent(entity);
    // An exact match, so that it is news at one level only: with 7 required, neither 6 nor 8
    // reports it.
    return condition && condition->RequiredLevel == level;
}

// What opens at the level itself is left for him to repair.
void RepairAllBelow(int level) {
    for (EntityBase* entity : PlayerEntities::Current()->GetEntities()) {
        if (auto* condition = ConditionOfComponent(*entity); condition && condition->HighestLevel() < level)
            entity->GetData<ComponentRepairableData>()->SetIsRepaired(true);
        // The higher of its two levels must lie below the one reached. With 5 and 8, reaching 8
        // leaves it a ruin and reaching 9 repairs it.
        auto* ruin = dynamic_cast<EntityRepairable*>(entity);
        if (ruin && !ruin->IsRepaired() && std::max(ruin->GetUnlockLevel(), ruin->Level()) < level)
            ruin->SetIsRepaired(true);
    }
}

}

void Repairs::Install() {
    Player::OnBeforeLoad.AddOnce<&ComponentRepairableData::ClearRegister>();
    NewsReport::OnRepairOpens.AddOnce<&OpensAt>();
    StartingLevel::OnReached.AddOnce<&RepairAllBelow>();
}

bool Repairs::IsAtHome(const EntityBase& entity) {
    // Tested in this order, so that a destroyed entity isn't asked for its player or controller.
    return !entity.IsDestroyed() && Player::IsCurrent(entity.GetPlayer()) && entity.Controller()->IsShown();
}
