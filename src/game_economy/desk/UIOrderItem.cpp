/*
 * Shows one order as a card and reports taps to UIOrdersInterface by slot. Set decides whether the
 * order is due, and isDue then stands until Set runs again. Rewards and check mark belong to a due
 * order, the running clock to one still to come. Hold and Deal stop and start the animator.
 */
#include "game_economy/desk/UIOrderItem.h"

#include "core/time/Clocks.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game_economy/desk/UIOrdersInterface.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/tiles/ItemPrefab.h"

FIELDS(UIOrderItem, button, activeFold, inactiveFold, checkMark, rewardList, anim, timeText)

void UIOrderItem::OnWake() {
    constexpr float mostTilt = 5;
    defaultScale = GetObject().LocalScale();
    // Drawn once on waking, so a card keeps its tilt however often it is dealt or chosen.
    defaultRotation = FromEuler({0, 0, Random::Range(-mostTilt, mostTilt)});
    button->OnClick.AddOnce<&UIOrderItem::OnTap>(this);
}

void UIOrderItem::Set(const SharedOrder& quest, int slot) {
    Init();
    order = quest;
    index = slot;
    isDue = quest && quest->time <= Clocks::Time();
    activeFold->SetActive(isDue);
    inactiveFold->SetActive(!isDue);
    const UIOrdersInterface* window = UIOrdersInterface::Instance();
    anim->SetBool("IsActive", window && window->Selected() == slot);
    if (isDue) ListRewards();
    RefreshReady();
    StartRoutine(timer, UpdateTimer(quest));
}

void UIOrderItem::RefreshReady() {
    // isDue is true only for an order that exists, so order needs no null check here.
    if (isDue) checkMark->SetActive(order->Ready());
}

void UIOrderItem::ListRewards() {
    rewardList->Clear();
    int tile = 0;
    for (const QuestReward& reward : order->Rewards) {
        if (!reward || reward->Visibility > QuestRewardVisibility::Normal) continue;
        rewardList->GetItem<ItemPrefab>(tile++)->ShowPlainCount(reward);
    }
}

// Holds the order by value, so it lives as long as the wait. The end of the wait changes nothing
// on the card; that takes another Set.
Routine UIOrderItem::UpdateTimer(SharedOrder quest) {
    while (quest && quest->time > Clocks::Time()) {
        if (timeText) timeText->SetText(Clocks::SecToTimeWithoutLetters(double(quest->time - Clocks::Time())));
        co_await Seconds(1);
    }
}

void UIOrderItem::Hold() {
    anim->SetSpeed(0);
    anim->Update(0);
}

void UIOrderItem::Deal() { anim->SetSpeed(1); }
void UIOrderItem::OnSelected() { anim->SetBool("IsActive", true); }
void UIOrderItem::OnDeselected() { anim->SetBool("IsActive", false); }

// Its wait may have ended since it was dealt.
void UIOrderItem::OnTap() {
    if (!isDue && order && order->time <= Clocks::Time()) Set(order, index);
    if (UIOrdersInterface* window = UIOrdersInterface::Instance()) window->SelectOrder(index);
}
