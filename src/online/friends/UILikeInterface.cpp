/*
 * Hears of finished loads from its waking on, closes at each, and opens again if the farm isn't
 * the current player's own. While open, it shows the host's record and refills it when friends are
 * loaded.
 */
#include "online/friends/UILikeInterface.h"

#include "engine/object/Fields.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "online/social/SocialManager.h"

FIELDS(UILikeInterface, name, level, image, noImage)

void UILikeInterface::OnWake() { Player::OnAfterLoaded.AddOnce<&UILikeInterface::OnPlayerLoaded>(this); }

void UILikeInterface::OnPlayerLoaded(Player& player, bool) {
    // Closed first, so that a trip from one friend straight to another opens it afresh.
    Close();
    if (!Player::IsCurrent(&player)) Open();
}

void UILikeInterface::OnOpen() {
    // Must come before Init, which may close the window; OnClose then takes this listener off
    // again.
    SocialManager::OnFriendsLoaded.AddOnce<&UILikeInterface::Init>(this);
    Init();
}

void UILikeInterface::OnClose() { SocialManager::OnFriendsLoaded.Remove<&UILikeInterface::Init>(this); }

void UILikeInterface::Init() {
    if (SocialData* host = SocialManager::FindFriend(Player::Active()->UserId())) currentFriend = host;
    if (!currentFriend) return Close();
    photo.Show(*currentFriend, *image, *noImage);
    name->SetText(currentFriend->name);
    level->SetText(ToText(currentFriend->level));
}
