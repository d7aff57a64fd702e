/*
 * Runs a rewarded video for an action and adds the listed rewards once it was watched. Init stores
 * what it is given and refreshes the list and the mode; a tap leads to RunVideo, whose outcome
 * comes back to OnVideoEnd. Each Refresh, also the one on a newly ready video, works out the mode
 * anew.
 */
#include "ui_widgets/buttons/UIVideoButton.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "presentation/switching/ModeSwitcher.h"
#include "services/ads/AdsVostek.h"
#include "state/items/PlayerItems.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/IconPrefab.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(UIVideoButton, actionId, rewards, button, rewardList, pattern, displayType, modeSwitcher, owner)

void UIVideoButton::SetMode(Modes value) {
    mode = value;
    if (modeSwitcher) modeSwitcher->SetMode(value);
}

void UIVideoButton::Init(Callback<> onWatch, std::optional<std::string> actionID, SceneObject* newOwner) {
    if (actionID) actionId = std::move(*actionID);
    if (newOwner) owner = newOwner;
    onWatchVideo = std::move(onWatch);
    Refresh();
}

void UIVideoButton::Init(const Item& reward, Callback<> onWatch, std::optional<std::string> actionID,
                         SceneObject* newOwner) {
    // An empty item keeps the rewards set before; any other replaces the whole list with itself.
    Init(reward ? ItemList{reward} : rewards, std::move(onWatch), std::move(actionID), newOwner);
}

void UIVideoButton::Init(ItemList newRewards, Callback<> onWatch, std::optional<std::string> actionID,
                         SceneObject* newOwner) {
    rewards = std::move(newRewards);
    Init(std::move(onWatch), std::move(actionID), newOwner);
}

void UIVideoButton::Refresh() {
    if (rewardList) ListRewards();
    RefreshMode();
}

void UIVideoButton::ListRewards() {
    // The list is built anew each time. With the default pattern a count of 50 reads +50.
    rewardList->Clear();
    for (int i = 0; const Item& reward : rewards)
        rewardList->GetItem<IconPrefab>(i++)->Init(reward.Icon(), Format(pattern, reward.Count()), false);
}

void UIVideoButton::RefreshMode() {
    // With no action or 0 views left the mode is HasNotVideo, even if a video is ready. With views
    // left, readiness decides between Ready and Loading.
    if (actionId.empty() || AdsVostek::GetLeftCount(actionId) == 0) SetMode(Modes::HasNotVideo);
    else SetMode(AdsVostek::RewardVideoReady(actionId) ? Modes::Ready : Modes::Loading);
}

// The service leaves its limits to those who ask it for a video.
void UIVideoButton::RunVideo() {
    // Readiness may have changed since the mode was set, so it is asked again at the tap; if there
    // is no video, only the mode is updated.
    if (actionId.empty() || !AdsVostek::RewardVideoReady(actionId)) return RefreshMode();
    AdsVostek::ShowRewardVideo({this, [this](bool watched) { OnVideoEnd(watched); }}, actionId);
}

void UIVideoButton::OnVideoEnd(bool watched) {
    if (!watched) return SoaringText::ShowTag("ads_skipped");
    // The callback runs before the rewards are added, so it still sees the items without them.
    // With an empty list the callback is all that happens.
    onWatchVideo();
    if (!rewards.empty()) PlayerItems::Current()->AddItems(rewards, owner, ProcessMethod::NoCheck, displayType);
}

void UIVideoButton::OnWake() {
    AdsVostek::OnVideoReady.AddOnce<&UIVideoButton::Refresh>(this);
    if (button) button->OnClick.AddOnce<&UIVideoButton::RunVideo>(this);
}
