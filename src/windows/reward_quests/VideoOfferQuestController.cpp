/*
 * Tells whether the videos of a tag are used up, ready or not ready, and shows one on a tap. The
 * reward is given from the completion callback alone, and only for a watched video.
 */
#include "windows/reward_quests/VideoOfferQuestController.h"

#include "services/ads/AdsVostek.h"

#include "state/items/PlayerItems.h"

// The count comes first: when none is left, none is ready either.
UIQuestBox::Modes VideoOfferQuestController::Status(std::string_view actionId) {
    using enum UIQuestBox::Modes;
    if (AdsVostek::GetLeftCount(actionId) < 1) return Finish;
    return AdsVostek::RewardVideoReady(actionId) ? Ready : NotReady;
}

void VideoOfferQuestController::QuestButtonPressed(std::string_view actionId, const Item& reward) {
    if (Status(actionId) == UIQuestBox::Modes::Ready) {
        // The reward is captured by copy, because the callback may run after the caller's
        // reference is gone.
        Callback<bool> onComplete([reward](bool isWatched) {
            if (isWatched) GiveReward(reward);
            OnUpdateData();
        });
        AdsVostek::ShowRewardVideo(onComplete, actionId);
    }
    OnUpdateData();
}

void VideoOfferQuestController::GiveReward(const Item& reward) {
    if (reward) PlayerItems::Current()->AddItem(reward, nullptr, ProcessMethod::Reject);
}
