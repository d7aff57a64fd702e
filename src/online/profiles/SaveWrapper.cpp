#include "online/profiles/SaveWrapper.h"

#include "core/language/Language.h"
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
    const Player* player = Player::Current();
    if (!player) return {};
    PlayerItems& items = *PlayerItems::Current();
    return {{"level", ToText(player->Level())},
            {"coin", ToText(items.Coins().Count())},
            {"gem", ToText(items.Gems().Count())}};
}

void SaveWrapper::OnOldGamingFound(const Gaming&) {
    GUIController::ShowDialog(
        Language::Get("transfer_title"),
        {GUIController::AddBackgroundDefault(), GUIController::AddTextLabel(Language::Get("transfer_available")),
         GUIController::AddButtonRed(Language::Get("show"), Callback<>(&UIProfilesMenu::Show)),
         GUIController::AddButtonDefault(Language::Get("cancel"))});
}
