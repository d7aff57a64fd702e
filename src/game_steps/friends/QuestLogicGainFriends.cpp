/*
 * Completes a quest objective once the social network's friend list is long enough. The count is
 * read from SocialManager::friends whenever it is needed, so none is stored here. The start checks
 * it once and, if it falls short, listens for the lists that load later.
 */
#include "game_steps/friends/QuestLogicGainFriends.h"

#include "core/ExIcons.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "online/social/SocialManager.h"
#include "ui/requests/GUIController.h"

FIELDS(QuestLogicGainFriends, FriendsRequired)
CONSTANTS(QuestLogicGainFriends, Name, Description)

static int FriendCount() { return int(SocialManager::friends.size()); }

void QuestLogicGainFriends::OnObjectiveStart() {
    if (FriendCount() >= FriendsRequired) Complete();
    else Listen<&QuestLogicGainFriends::OnFriendsLoaded>(SocialManager::OnFriendsLoaded);
}

void QuestLogicGainFriends::OnFriendsLoaded() {
    // Progress is announced on each load, even while the count is still short.
    OnProgressUpdate();
    if (FriendCount() >= FriendsRequired) Complete();
}

std::optional<QuestActions::Objective> QuestLogicGainFriends::GetObjectivesInfo() {
    return QuestActions::Objective(this, Language::Get("QuestGainFriends"), ExIcons::GetSprite(Icons::people),
                                   FriendCount(), FriendsRequired);
}

void QuestLogicGainFriends::Show() { GUIController::ShowFriends(); }
