/*
 * Sets a counter to the held amount on enabling and after each update of its item for the current
 * player. Both item and indicator must be set.
 */
#include "ui/counters/HeldCount.h"

#include "engine/object/Fields.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui/counters/ResourceIndicator.h"

FIELDS(HeldCount, item, indicator)

void HeldCount::OnEnable() {
    PlayerItems::ItemsUpdatedEventGlobal.AddOnce<&HeldCount::OnItemsUpdated>(this);
    // Updates are not heard while disabled, so the amount is read anew.
    if (const PlayerItems* items = PlayerItems::Current()) indicator->Init(items->ItemCount(item->id));
}

void HeldCount::OnDisable() { PlayerItems::ItemsUpdatedEventGlobal.Remove<&HeldCount::OnItemsUpdated>(this); }

void HeldCount::OnItemsUpdated(Player& player, int id, double) {
    if (Player::IsCurrent(&player) && id == item->id) indicator->Init(PlayerItems::Current()->ItemCount(id));
}
