/*
 * Completes a tutorial condition either from what is already recorded about a friend's present or
 * from the event of taking one.
 */
#include "game_steps/friends/TutorialConditionGiftTaken.h"

#include "engine/object/Fields.h"
#include "game_steps/friends/FriendReward.h"

FIELDS(TutorialConditionGiftTaken, Sender)
CONSTANTS(TutorialConditionGiftTaken, Name)

void TutorialConditionGiftTaken::Begin() {
    const FriendReward* rewards = FriendReward::Instance();
    // Only a named sender can be looked up; for anybody, a new event is needed.
    if (!Sender.empty() && rewards && !rewards->CanCollectReward(Sender)) Complete();
    else Listen<&Self::OnGiftTaken>(FriendReward::OnGiftTaken);
}

void TutorialConditionGiftTaken::OnGiftTaken(const ItemList&, const std::string& friendId, SceneObject*) {
    if (Sender.empty() || Sender == friendId) Complete();
}
