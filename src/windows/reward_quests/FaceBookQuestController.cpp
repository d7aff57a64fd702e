/*
 * Counts the steps of the social quest and pays for each as it is finished. The first call of
 * QuestStage ties the two counters to the player's saved data. After that FBButtonPressed either
 * pays for a finished step or sets the current one going, as PendingReward decides, and
 * onUpdateData tells the views to redraw.
 */
#include "windows/reward_quests/FaceBookQuestController.h"

#include "online/social/SocialManager.h"
#include "state/items/PlayerItems.h"
#include "state/player/PlayerData.h"

static constexpr std::string_view key = "fbquest";
static constexpr size_t fewFriends = 9;  // more than these finish the last step

int FaceBookQuestController::QuestStage() {
    if (questStage < 0) Init();
    return questStage;
}

void FaceBookQuestController::Init() {
    // This comes before the subscription, so that saved data handed over during it is not wiped by
    // the zero. It also keeps QuestStage from calling Init again.
    questStage = 0;
    PlayerData::SerializationUnsubscribe(key);
    PlayerData::SerializationSubscribe(
        key, nullptr, [](Player& player) -> JsonValue { return OnSerialize(player); },
        [](Player& player, const JsonValue& saved) { OnDeserialize(player, saved.AsObject()); },
        {.SavedWhileVisiting = true});
}

JsonObject FaceBookQuestController::OnSerialize(const Player&) {
    return {{"questStage", questStage}, {"rewardStage", rewardStage}};
}

// A visited friend's stage is not the player's: he could take the rewards again.
void FaceBookQuestController::OnDeserialize(const Player& player, const JsonObject& saved) {
    if (!Player::IsCurrent(&player)) return;
    questStage = saved.GetWithin("questStage", 0, 0, Steps);
    rewardStage = saved.GetWithin("rewardStage", 0, 0, 1);
    onUpdateData();
}

UIQuestBox::Modes FaceBookQuestController::Status() {
    using enum UIQuestBox::Modes;
    if (questStage >= Steps) return Finish;
    return PendingReward() ? Collect : Ready;
}

bool FaceBookQuestController::PendingReward() {
    if (questStage < 1) return SocialManager::facebookLoggedIn();
    if (questStage == 1) return rewardStage >= 1;
    return questStage == 2 && SocialManager::friends.size() > fewFriends;
}

void FaceBookQuestController::Advance(const Item& reward) {
    ++questStage;
    // An empty reward still moves the quest on; only the giving is skipped.
    if (reward) PlayerItems::Current()->AddItem(reward, nullptr, ProcessMethod::NoCheck);
}

void FaceBookQuestController::FBButtonPressed(const Item& reward) {
    const int stage = QuestStage();
    if (PendingReward()) {
        Advance(reward);
    } else if (stage < 1) {
        // Leaves without the update below, which the callback raises instead.
        return SocialManager::FacebookLogin(Callback<>([] { onUpdateData(); }));
    } else if (stage == 1) {
        // Opening the page is taken as the visit: this tap sets the mark, and the next one pays
        // and leads to stage 2.
        rewardStage = 1;
        SocialManager::OpenGroupFBApp();
    } else if (stage == 2) {
        SocialManager::AppRequest();
    }
    onUpdateData();
}

void FaceBookQuestController::LogIn(const Item& reward) {
    // Moved on before the tap is handled, so PendingReward no longer sees the first step and does
    // not pay for it.
    if (QuestStage() < 1 && SocialManager::facebookLoggedIn()) questStage = 1;
    FBButtonPressed(reward);
}

void FaceBookQuestController::GiveReward(const Item& reward) {
    PlayerItems::Current()->AddItem(reward, nullptr, ProcessMethod::Reject);
}
