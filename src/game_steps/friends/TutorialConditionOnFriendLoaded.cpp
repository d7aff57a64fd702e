/*
 * Matches the active player, and later each player whose load finishes, against FBID, and
 * completes on the first that fits.
 */
#include "game_steps/friends/TutorialConditionOnFriendLoaded.h"

#include "engine/object/Fields.h"
#include "state/player/Player.h"

FIELDS(TutorialConditionOnFriendLoaded, FBID)
CONSTANTS(TutorialConditionOnFriendLoaded, Name)

bool TutorialConditionOnFriendLoaded::IsMeant(const Player* player) const {
    // A missing or half-loaded player fits nothing, not even an empty FBID.
    if (!player || !player->Loaded()) return false;
    if (FBID == "Player") return Player::IsCurrent(player);
    // Both words are tested before ids, so neither can serve as a user's id here.
    if (FBID == "Friend") return !Player::IsCurrent(player);
    return FBID.empty() || FBID == player->UserId();
}

void TutorialConditionOnFriendLoaded::Begin() {
    if (IsMeant(Player::Active())) Complete();
    else Listen<&Self::OnLoadFinished>(Player::OnLoadFinished);
}

void TutorialConditionOnFriendLoaded::OnLoadFinished(Player& player, bool) {
    if (IsMeant(&player)) Complete();
}
