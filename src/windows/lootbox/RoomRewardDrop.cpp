/*
 * Passes collected room rewards on to the gift box window, from OnWake until OnDestroy.
 */
#include "windows/lootbox/RoomRewardDrop.h"

#include "engine/object/Fields.h"
#include "side_features/interiors/InteriorController.h"
#include "windows/lootbox/UILootbox.h"

FIELDS(RoomRewardDrop)

void RoomRewardDrop::OnWake() { InteriorController::OnCollectReward.AddOnce<&RoomRewardDrop::ShowLootbox>(this); }

// By hand: whether anybody listens decides how the reward is shown.
void RoomRewardDrop::OnDestroy() { InteriorController::OnCollectReward.Remove<&RoomRewardDrop::ShowLootbox>(this); }

// PlayDropEffect keeps its default of true, so the box window also sends the items to the
// counters. Without that window, onCollected runs at once.
void RoomRewardDrop::ShowLootbox(const ItemList& reward, Callback<> onCollected) {
    UILootbox::Show({.Level = BoxLevel::Epic, .ItemList = reward, .OnCollect = std::move(onCollected)},
                    /*inQueue*/ false, RewardOwner::Delivery);
}
