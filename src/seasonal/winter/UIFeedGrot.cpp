/*
 * Shows what a creature asks for and sells it when a tile is dragged. Open accepts an entity with
 * a wish and fills the lists, and OnOpen starts listening for drags. The end of a drag leads to
 * TrySell, which takes the payment and then closes the window and feeds the creature. OnClose
 * undoes what OnOpen changed: panel, zoom and subscriptions.
 */
#include "seasonal/winter/UIFeedGrot.h"

#include "camera/GameCamera.h"
#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "engine/ui/Button.h"
#include "quests/orders/QuestHelper.h"
#include "seasonal/winter/EntityGrot.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/tiles/DragItemPrefab.h"

FIELDS(UIFeedGrot, taskItems, rewardItems, rewardsPanel, waitButton, noButton)
METHODS(UIFeedGrot, OnRecieptEnter)

bool UIFeedGrot::Open(EntityBase* entity) {
    grot = dynamic_cast<EntityGrot*>(entity);
    const SharedOrder order = grot ? grot->Quest() : nullptr;
    // The wish is checked before the window opens, so one without an order never appears.
    if (!order || order->Tasks.empty() || !Open()) return false;
    Fill(*order);
    return true;
}

void UIFeedGrot::OnOpen() {
    if (rewardsPanel) rewardsPanel->SetActive(false);
    heard.To<&Self::CloseAll>(waitButton->OnClick);
    if (GameCamera* camera = GameCamera::Instance()) {
        // Kept for OnClose, which returns to this zoom.
        zoomBefore = camera->ZoomTarget();
        camera->Zoom(ZoomingCamera::ZoomLevel::Close);
    }
    heard.To<&Self::OnItemDragStart>(DragItemPrefab::OnDragStart);
    heard.To<&Self::OnItemDragEnd>(DragItemPrefab::OnDragEnd);
}

void UIFeedGrot::OnClose() {
    if (rewardsPanel) rewardsPanel->SetActive(true);
    if (GameCamera* camera = GameCamera::Instance()) camera->Zoom(zoomBefore);
    heard.Stop();
}

void UIFeedGrot::Fill(const QuestInfo& order) {
    noButton->GetObject().SetActive(false);
    taskItems->Clear();
    // A tile is shown as available if the order can be filled or bought, the same condition that
    // TrySell checks.
    for (int shown = 0; const QuestTask& task : order.Tasks)
        taskItems->GetItem<DragItemPrefab>(shown++)->ShowNeed(task, order.Ready() || order.IsBuyable);
    rewardItems->Clear();
    for (int shown = 0; const QuestReward& reward : order.Rewards)
        if (reward && reward->Visibility == QuestRewardVisibility::Normal)
            rewardItems->GetItem<ItemPrefab>(shown++)->ShowCount(reward);
}

// The first point of the pointer's way, so the movement made before the drag was recognized counts
// too.
void UIFeedGrot::OnItemDragStart(int) { startPosition = Input::PointerWay().front(); }

void UIFeedGrot::OnItemDragEnd(int, bool) {
    // The pointer must have left its starting point, so a press without movement sells nothing.
    if (!DragItemPrefab::WasLost() && Input::PointerPosition() != startPosition) TrySell();
}

void UIFeedGrot::TrySell() {
    const SharedOrder order = grot ? grot->Quest() : nullptr;
    if (!order || !(order->IsBuyable || order->Ready())) return;
    // Own copies of the items, which the callback can still hand back after the order is gone.
    const ItemList price = Item::Clones(QuestHelper::ToItems(order->Tasks));
    // The player may have taken his time over a shortage, and the wish gone meanwhile.
    auto feed = [this, order, price] {
        // First: the show that follows comes back to the zoom that it finds.
        Close();
        // Feeds only if the creature still holds the very order that was paid for. Otherwise the
        // player gets the price back, without a check for room.
        if (grot && grot->Quest() == order) grot->PlayComplete();
        else PlayerItems::Current()->AddItems(price, nullptr, ProcessMethod::NoCheck);
    };
    Payment::Pay(price, {this, std::move(feed)}, {}, grot->ViewGameObject());
}
