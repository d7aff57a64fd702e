#include "game_steps/friends/TutorialConditonGiftsAvailable.h"

#include "engine/object/Fields.h"
#include "game_steps/friends/FriendReward.h"
#include "online/social/SocialManager.h"

FIELDS(TutorialConditonGiftsAvailable)
CONSTANTS(TutorialConditonGiftsAvailable, Name)

// The first save of a new day brings the presents back. By the time that it is announced, the date counts as unchanged.
void TutorialConditonGiftsAvailable::Begin() {
    Listen<&Self::Try>(SocialManager::OnFriendsLoaded);
    Listen<&Self::Try>(Player::OnSaved);
    Try();
}

void TutorialConditonGiftsAvailable::Try() {
    const FriendReward* rewards = FriendReward::Instance();
    if (rewards && rewards->CanCollectAnyReward()) Complete();
}
