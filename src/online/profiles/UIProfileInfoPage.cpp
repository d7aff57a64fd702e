/*
 * Shows the id of the profile in use and binds the delete button to it; until that profile is
 * listed, the details stay hidden.
 */
#include "online/profiles/UIProfileInfoPage.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/profiles/UIProfilesMenu.h"
#include "ui/lists/GUIList.h"

FIELDS(UIProfileInfoPage, loginNameText, logOutBtn, deleteProfileBtn, socList, details)

void UIProfileInfoPage::ShowPage() {
    const Profile* currentProfile = owner->CurrentProfile();
    if (details) details->SetActive(currentProfile);
    if (!currentProfile) return;
    loginNameText->SetText(ToText(currentProfile->id));
    deleteProfileBtn->RemoveAllListeners();
    // The listener keeps its own copy, because the pointer leads into the window's currentProfile,
    // which is reset on closing.
    deleteProfileBtn->AddListener({this, [profile = *currentProfile] { UIProfilesMenu::DeleteProfile(profile); }});
}

void UIProfileInfoPage::DeInit() {
    deleteProfileBtn->RemoveAllListeners();
    if (logOutBtn) logOutBtn->RemoveAllListeners();
    if (socList) socList->Clear();
}
