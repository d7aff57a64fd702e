/*
 * Fills the panel in two steps. Reload, when the active player changes, shows the name and empties
 * the rest; Init, at the next load, adds the level and the photo. Init takes itself off the load
 * event, so one request leads to one run.
 */
#include "online/friends/FriendInfoController.h"

#include "engine/object/Fields.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "online/social/SocialManager.h"
#include "presentation/switching/ModeSwitcher.h"

FIELDS(FriendInfoController, playerName, playerLevel, playerLikes, playerPhoto, noPhoto, modeSwitcher)

void FriendInfoController::OnEnable() {
    Player::OnActiveChanged.AddOnce<&FriendInfoController::Reload>(this);
    // A player may be active already, and no change would tell of him.
    if (Player* active = Player::Active()) Reload(*active);
}

void FriendInfoController::OnDisable() { Player::OnActiveChanged.Remove<&FriendInfoController::Reload>(this); }

// His level is known once his farm has loaded.
void FriendInfoController::Reload(Player& player) {
    modeSwitcher->SetMode(Player::IsCurrent(&player) ? Looks::Home : Looks::Visit);
    playerName->SetText(player.GetObject().Name());
    playerLevel->SetText("");
    playerLikes->SetText("");
    // This also drops a photo still on its way, which would otherwise appear beside the new name.
    photo.Hide(*playerPhoto, *noPhoto);
    if (SocialData* person = SocialManager::FindFriend(player.UserId())) currentFriend = person;
    if (currentFriend) Player::OnLoaded.AddOnce<&FriendInfoController::Init>(this);
}

void FriendInfoController::Init(Player&, bool) {
    Player::OnLoaded.Remove<&FriendInfoController::Init>(this);
    const Player& active = *Player::Active();
    playerName->SetText(active.GetObject().Name());
    playerLevel->SetText(ToText(active.Level()));
    if (currentFriend) photo.Show(*currentFriend, *playerPhoto, *noPhoto);
}
