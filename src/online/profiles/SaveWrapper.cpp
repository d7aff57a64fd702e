/*
 * Ties two events to the local player: a remote save collects his level, coins and gems, and the
 * discovery of an older gaming leads to a dialog that offers the profiles menu. Subscribe connects
 * both, so neither is answered before it has run.
 */
#include "online/profiles/SaveWrapper.h"

#include "core/language/Language.h"
#include "core/time/Delay.h"
#include "engine/object/Task.h"
#include "online/legacy/ProfilePreview.h"
#include "online/profiles/UIProfilesMenu.h"
#include "online/social/SocialManager.h"
#include "state/items/PlayerItems.h"
#include "state/player/Player.h"
#include "ui/requests/GUIController.h"

void SaveWrapper::Subscribe() {
    Remote::OnSaveProfile.AddOnce<&RemoteOnOnSaveProfile>();
    SocialManager::OnOldGamingFound.AddOnce<&OnOldGamingFound>();
}

Remote::SaveFacts SaveWrapper::RemoteOnOnSaveProfile() {
    // Without a player the facts stay empty. Past this check the code relies on the items being
    // there whenever a player is.
    const Player* player = Player::Current();
    if (!player) return {};
    PlayerItems& items = *PlayerItems::Current();
    return {{"level", ToText(player->Level())},
            {"coin", ToText(items.Coins().Count())},
            {"gem", ToText(items.Gems().Count())}};
}

// The same login may ask him about his cloud save: this waits for his answer, and for the end of a preview, in which
// the profiles stay shut.
static Task<> OfferToShowProfiles() {
    // All three conditions must hold at the same moment; being at home during a preview, for
    // instance, keeps it waiting.
    co_await When([] { return Player::IsAtHome() && !ProfilePreview::IsRunning() && Delay::CheckQueueValid(); });
    GUIController::ShowDialog(Language::Get("transfer_title"),
                              {GUIController::AddBackgroundDefault(),
                               GUIController::AddTextLabel(Language::Get("transfer_available")),
                               GUIController::AddButtonRed(Language::Get("show"), Callback<>(&UIProfilesMenu::Show)),
                               GUIController::AddButtonDefault(Language::Get("cancel"))});
}

// The task is not awaited, so the event's sender goes on while the offer waits for its moment.
void SaveWrapper::OnOldGamingFound(const Gaming&) { OfferToShowProfiles(); }
