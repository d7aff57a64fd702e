/*
 * Measures an objective by the presents that the local player's FriendReward section has recorded.
 * The section is fetched when the quest begins; the check at the start, the progress shown and the
 * hint in Show all read from it.
 */
#include "game_steps/friends/QuestLogicGetFriendReward.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "game_steps/friends/FriendReward.h"
#include "online/social/SocialManager.h"
#include "state/characters/CharacterPrefabs.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/guide/UITutorialInterface.h"

FIELDS(QuestLogicGetFriendReward, Count)
CONSTANTS(QuestLogicGetFriendReward, Name, Description)

int QuestLogicGetFriendReward::Taken() const { return rewards ? rewards->TotalRewardsCollected() : 0; }

void QuestLogicGetFriendReward::OnQuestBegin() {
    Base::OnQuestBegin();
    rewards = FriendReward::Current();
}

void QuestLogicGetFriendReward::OnObjectiveStart() {
    if (Taken() >= Count) Complete();
}

std::optional<QuestActions::Objective> QuestLogicGetFriendReward::GetObjectivesInfo() {
    return QuestActions::Objective(this, Language::Get("QuestGetFriendReward"), Taken(), Count);
}

void QuestLogicGetFriendReward::Show() {
    GUIController::ShowFriends();
    // The hint to wait until tomorrow needs at least one friend and no present left to take;
    // otherwise the friends' window is shown alone.
    if (SocialManager::friends.empty() || !rewards || rewards->CanCollectAnyReward()) return;
    UITutorialInterface::Show(Language::Get("WaitTomorrow"), {}, UITutorialInterface::TutorialPosition::TopLeft, true,
                              CharacterPrefabs::GetByName("Cleaner"), false);
}
