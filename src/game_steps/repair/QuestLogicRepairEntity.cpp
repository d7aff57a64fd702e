/*
 * Completes when the target reports its repair, and until then keeps the ready state in step with
 * the player's items. The base stores only an entity that Fits accepted, here one that casts to
 * IUnlockable, so ExistingTarget() isn't null while ent is set.
 */
#include "game_steps/repair/QuestLogicRepairEntity.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/entities/IUnlockable.h"
#include "state/items/PlayerItems.h"

FIELDS(QuestLogicRepairEntity)
CONSTANTS(QuestLogicRepairEntity, Name)

IUnlockable* QuestLogicRepairEntity::ExistingTarget() const { return dynamic_cast<IUnlockable*>(ent.Get()); }
bool QuestLogicRepairEntity::Fits(const EntityData& kind) const { return kind.BehavesAs<IUnlockable>(); }
bool QuestLogicRepairEntity::Fits(const EntityBase& entity) const { return dynamic_cast<const IUnlockable*>(&entity); }
bool QuestLogicRepairEntity::IsTargetRepaired() const { return ent && ExistingTarget()->IsRepaired(); }

// Needs ent to be set, as the target is used without a test.
void QuestLogicRepairEntity::OnObjectiveStart() {
    if (IsTargetRepaired()) return Complete();
    Listen<&QuestLogicRepairEntity::OnRepaired>(ExistingTarget()->OnRepaired);
    price = ExistingTarget()->GetPrice();
    // Without a price there is nothing to collect, so items aren't listened to and readiness isn't
    // set here.
    if (price.empty()) return;
    Listen<&QuestLogicRepairEntity::OnItemChanged>(PlayerItems::OnGlobalItemsUpdate);
    // The player may own everything already, and then no item event need follow.
    RefreshReady();
}

void QuestLogicRepairEntity::OnItemChanged(int itemId, double, SceneObject*) {
    // With items 5 and 7 in the price, a change of item 9 is ignored.
    if (std::ranges::count(price, itemId, &Item::Id)) RefreshReady();
}

void QuestLogicRepairEntity::RefreshReady() { SetIsProgressReady(PlayerItems::Current()->CanRemoveItems(price)); }

void QuestLogicRepairEntity::OnRepaired() {
    if (!IsPlaying()) return;
    OnProgressUpdate();
    Complete();
}
