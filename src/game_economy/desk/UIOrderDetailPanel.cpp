/*
 * Fills the panel of the chosen order and passes the player's choice on to
 * MultiDeliveryController. Init stores the order and draws destination, rewards and needs from it,
 * while RefreshReady redraws only what depends on the player's goods and the building's state. The
 * building isn't kept here but asked of UIOrdersInterface each time. That has none once its window
 * has closed, so the public methods that need it check for null first.
 */
#include "game_economy/desk/UIOrderDetailPanel.h"

#include "core/text/ShortNumbers.h"
#include "economy/boosters/VIP.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game_economy/desk/OrderRewards.h"
#include "game_economy/desk/UIOrdersInterface.h"
#include "presentation/switching/ModeSwitcher.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "side_features/delivery/MultiDeliveryController.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/buttons/SendButton.h"
#include "ui_widgets/buttons/UIVideoButton.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/MarkedItemPrefab.h"

FIELDS(UIOrderDetailPanel, title, icon, rewardList, needList, sendButton, deleteButton, sendReadyEffect, adsButton,
       modeSwitcher, x2Indicator, shipBusyTextTag, questCantSkipTextTag)

void UIOrderDetailPanel::OnWake() {
    sendButton->OnClick.AddOnce<&UIOrderDetailPanel::Send>(this);
    deleteButton->OnClick.AddOnce<&UIOrderDetailPanel::Delete>(this);
    if (icon) baseIcon = icon->GetSprite();
}

void UIOrderDetailPanel::Init(const SharedOrder& quest) {
    EntityMultiDelivery* building = UIOrdersInterface::QuestManager();
    if (!building) return;
    // exchange stores the new order and returns the former one, so Renew is called only for a
    // different order.
    if (std::exchange(_currentQuest, quest) != quest) EventSystem::Renew(GetObject());
    ShowDestination();
    ListRewards();
    ListNeeds();

    RefreshReady();
    adsButton->Init({this, [this] { SendWithAds(); }});
}

void UIOrderDetailPanel::RefreshReady() {
    const EntityMultiDelivery* building = UIOrdersInterface::QuestManager();
    if (!building || !_currentQuest) return;
    const bool isReady = _currentQuest->Ready();
    // Play and Stop are called only on a change, as this also runs whenever the player's items
    // change.
    if (sendReadyEffect && isReady != sendReadyEffect->IsEmitting())
        isReady ? sendReadyEffect->Play() : sendReadyEffect->Stop();
    ShowSendable(*sendButton, isReady);
    // Goods alone decide how the send button looks; the mode also needs a building that waits for
    // requests.
    const bool canBeSent = building->IsWaitAnyRequests() && isReady;
    modeSwitcher->SetMode(canBeSent ? Modes::CanBeSent : Modes::CanNotBeSent);
}

void UIOrderDetailPanel::ShowDestination() {
    const auto& targets = UIOrdersInterface::QuestManager()->DeliveryTargets();
    // With three targets, giver 0 to 2 finds one; -1 or 3 leaves the title empty and the icon as
    // authored.
    const int giver = _currentQuest->questGiver;
    const auto* target = giver >= 0 && giver < std::ssize(targets) ? &targets[size_t(giver)] : nullptr;
    title->SetText(target ? target->Name.Text() : "");
    icon->SetSprite(target && target->Image ? target->Image : baseIcon);
}

void UIOrderDetailPanel::ListRewards() {
    const bool isDoubled = VIP::BoosterIsUnlocked(BoosterType::DoubleBoardReward);
    x2Indicator->SetActive(isDoubled);
    rewardList->Clear();
    // Counts only the tiles in use, so a skipped reward leaves no gap. With the booster a reward
    // of 50 reads 100 here, while the order's own count stays 50.
    int tile = 0;
    for (const QuestReward& reward : _currentQuest->Rewards) {
        if (!reward || reward->Visibility > QuestRewardVisibility::Normal) continue;
        // A tile keeps the colour that it had for another order.
        rewardList->GetItem<ItemPrefab>(tile++)->Init(
            reward.Data(), isDoubled ? GUIItem::WarningColor() : GUIItem::StandartColor(),
            ToStringShortened(reward.Count() * (isDoubled ? 2 : 1)), true, true);
    }
}

void UIOrderDetailPanel::ListNeeds() {
    constexpr float firstDelay = 0.1f, delayStep = 0.1f;
    needList->Clear();
    int tile = 0;
    for (const QuestTask& need : _currentQuest->Tasks) {
        if (!need) continue;
        const double owned = PlayerItems::Current()->ItemCount(need.Id());
        // The tiles follow one another: 0.1 s for the first, 0.2 s for the second, 0.3 s for the
        // third.
        const float delay = firstDelay + float(tile) * delayStep;
        needList->GetItem<MarkedItemPrefab>(tile++)->Init(need.Data(), need.Count(), owned, delay, true);
    }
}

// What the player does

void UIOrderDetailPanel::Send() {
    EntityMultiDelivery* building = UIOrdersInterface::QuestManager();
    if (!building) return;
    if (!building->IsWaitAnyRequests()) return SoaringText::ShowTag(shipBusyTextTag.tag);
    MultiDeliveryController::CompleteRequest(*building, _currentQuest, &GetObject());
}

void UIOrderDetailPanel::SendWithAds() {
    EntityMultiDelivery* building = UIOrdersInterface::QuestManager();
    if (!building || !_currentQuest) return;
    // Comes before Send, which hands this same order to CompleteRequest.
    DoubleRewards(*_currentQuest);
    MultiDeliveryController::GetAdsBonus(*building);
    Send();
}

void UIOrderDetailPanel::Delete() {
    EntityMultiDelivery* building = UIOrdersInterface::QuestManager();
    if (!building) return;
    // Its own reference, as dropping the order can make the window show another one and replace
    // _currentQuest meanwhile. Once the order has left its slot, Refresh lets the window choose.
    const SharedOrder deleted = _currentQuest;
    if (MultiDeliveryController::DropRequest(*building, deleted)) UIOrdersInterface::Instance()->Refresh(deleted);
    else SoaringText::ShowTag(questCantSkipTextTag.tag);
}
