/*
 * Runs a snowman who is first built from what Santa's orders bring and later has orders of his
 * own. Sold hears of completed orders, collects the item ids while the state is UPGRADE, and
 * passes the items on to listeners such as his view. The same state decides what is saved and
 * where a tap leads: to Santa during building, and afterwards to his own order or the creature in
 * the grotto.
 */
#include "seasonal/winter/EntitySnowman.h"

#include "camera/ExShow.h"
#include "core/collections/ExList.h"
#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "quests/orders/QuestHelper.h"
#include "quests/orders/Tasks.h"
#include "seasonal/winter/EntityGrot.h"
#include "seasonal/winter/EntitySanta.h"
#include "state/entities/PlayerEntities.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/customers/UIMobsInterface.h"
#include "world/map/LayersManager.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntitySnowman, orderBoard)

void EntitySnowman::Init() {
    Base::Init();
    SetTemporary(false);
    map->IsDynamic = false;
    OnGlobalQuestComplete.Add<&Self::Sold>(this);
    map->OnSelectFirst.Add<&Self::OnTap>(this);
}

void EntitySnowman::OnViewEnable() {
    // Making the view has attached it, and its first stop would send him indoors.
    DisapplyOnStop();
    ViewGameObject()->SetLayer(LayersManager::clickableLayer);
    // An order may have been taken while there was no view, so the reminder is made up for here.
    if (Quest()) RemindOfQuest();
}

void EntitySnowman::OnAfterStateChanged(EntityState, EntityState taken) {
    // Without a view, or during initialization, a change of state takes no order and gives no
    // reminder.
    if (!ViewObject() || IsInitializing()) return;
    if (taken == EntityState::IDLE) {
        DisapplyOnStop();
        StopMoving();
    }
    // Orders are taken only after the player has loaded.
    if (GetPlayer()->Loaded()) TakeQuest();
    if (taken != EntityState::IDLE && Quest()) RemindOfQuest();
}

Vector3 EntitySnowman::GetTargetNearPosition() const { return map->RandomBorderPosition(true, 0.5f); }

// A friend's would ask for it in the visitor's book.
bool EntitySnowman::CanTakeQuest() const {
    return !Quest() && Player::IsCurrent(GetPlayer()) && OrderBook().GotPremade(MainGenerator());
}

// What he wears

void EntitySnowman::Sold(EntityNPC& npc, const SharedOrder& order, bool) {
    // The event is global, so orders of other characters and of another player's Santa are sorted
    // out here.
    if (!dynamic_cast<EntitySanta*>(&npc) || npc.GetPlayer() != GetPlayer()) return;
    if (!order || CurrentEntityState() != EntityState::UPGRADE) return;
    // Each id is kept once: tasks for items 7, 7 and 9 add just 7 and 9.
    for (const QuestTask& task : order->Tasks)
        if (task) ExList::AddOnce(ItemsAcquired, task.Id());
    // Raised after the ids are stored, because the view looks them up in ItemsAcquired when it
    // hears this.
    OnItemAcquired(QuestHelper::ToItems(order->Tasks));
}

JsonObject EntitySnowman::Serialize() {
    JsonObject json = Base::Serialize();
    // Outside UPGRADE the key is left out, and loading such a save gives an empty list.
    if (CurrentEntityState() == EntityState::UPGRADE)
        json.Set("i", JsonArray({ItemsAcquired.begin(), ItemsAcquired.end()}));
    return json;
}

void EntitySnowman::Deserialize(const JsonObject& json) {
    // Cleared first, so that ids from before the load don't mix with the saved ones.
    ItemsAcquired.clear();
    // An entry that can't be read as a number becomes -1.
    for (const JsonValue& id : json.GetArray("i")) ExList::AddOnce(ItemsAcquired, id.As<int32_t>().value_or(-1));
    // The base comes last, so whatever it sets off finds the ids in place.
    Base::Deserialize(json);
}

// Taps

bool EntitySnowman::OnTap(bool) {
    // While he is being built the tap counts as handled, even if there is no Santa to lead to.
    if (CurrentEntityState() == EntityState::UPGRADE) {
        LeadToSanta();
        return true;
    }
    if (!Quest()) return LeadToGrotto();
    EntityWindowBase::Open<UIMobsInterface>(this);
    return true;
}

void EntitySnowman::LeadToSanta() {
    auto* santa = Controller()->GetEntity<EntitySanta>();
    if (!santa) return;
    // A Santa who can be seen gets the tap as if he had been selected himself. Otherwise a text
    // names the level from his data, and the order board is shown if it has a view.
    if (santa->ViewObject()) return santa->GetMap()->OnObjectSelect();
    SoaringText::Show(Language::Get("tut5SantaFirst", santa->GetEntityData().level));
    const EntityBase* board = orderBoard ? Controller()->GetEntity(orderBoard.Get()) : nullptr;
    if (board && board->ViewObject()) ExShow::ShowObject(this, board->ViewGameObject());
}

bool EntitySnowman::LeadToGrotto() {
    auto* grot = Controller()->GetEntity<EntityGrot>();
    // Returning false leaves the tap unhandled, as there is no wish to lead to.
    if (!grot || !grot->Quest()) return false;
    if (grot->ViewObject()) ExShow::ShowObject(this, grot->ViewGameObject(), /*showVignette*/ false);
    grot->OnTap(true);
    return true;
}
