/*
 * Draws the icon of an order's first task and marks in the corner whether something else is
 * lacking. Init sets the picture once; Refresh then works out the two marks anew when items change
 * or the bubble is enabled. The order is held weakly, so once it is gone the bubble just stops
 * changing.
 */
#include "ui_widgets/bubbles/rules/BubbleWish.h"

#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "state/player/Player.h"

FIELDS(BubbleWish, ready, besides, missing)

void BubbleWish::Init(const SharedOrder& value) {
    order = value;
    Set(value->Tasks.front().Data()->icon);
    Refresh(Player::Current());
}

void BubbleWish::OnEnable() {
    Base::OnEnable();
    PlayerItems::ItemsUpdatedEventGlobal.AddOnce<&BubbleWish::OnItemsUpdated>(this);
    Refresh(Player::Current());
}

void BubbleWish::OnDisable() {
    PlayerItems::ItemsUpdatedEventGlobal.Remove<&BubbleWish::OnItemsUpdated>(this);
    Base::OnDisable();
}

void BubbleWish::Refresh(const Player* player) {
    const SharedOrder asked = order.lock();
    const PlayerItems* items = PlayerItems::Current();
    if (!asked || !items || !Player::IsCurrent(player)) return;
    const ItemData* lacking = nullptr;
    // The first task is skipped since the bubble itself shows it. With tasks A, B, C, D and only B
    // in stock, C is the one marked as lacking.
    for (const QuestTask& task : asked->Tasks | std::views::drop(1))
        if (!lacking && task && !items->CanRemoveItem(task)) lacking = task.Data();
    ready->SetActive(asked->Ready());
    besides->SetActive(lacking);
    if (lacking) missing->SetSprite(lacking->icon);
}
