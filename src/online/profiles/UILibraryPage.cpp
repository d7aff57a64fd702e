/*
 * Shows the profile list beside a button for a new profile, which is there only while the remote
 * service is on.
 */
#include "online/profiles/UILibraryPage.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Layout.h"
#include "online/profiles/UIProfilesMenu.h"
#include "online/remote/RemoteAPI.h"
#include "ui/lists/GUIList.h"

FIELDS(UILibraryPage, profileList, createNewProfile)

void UILibraryPage::ShowPage() {
    DrawProfileList(*profileList);
    createNewProfile->GetObject().SetActive(RemoteAPI::IsOn());
    // ShowPage runs again when the profiles arrive, so the earlier listener goes first; otherwise
    // one click would ask several times.
    createNewProfile->RemoveAllListeners();
    createNewProfile->AddListener(Callback<>(&UIProfilesMenu::CreateNewProfile));
}

// Without hiding them for a frame, which would be seen.
void UILibraryPage::ReDrawPage() {
    Layout::Mark(profileList->GetObject());
    Layout::Mark(createNewProfile->GetObject());
}

void UILibraryPage::DeInit() {
    createNewProfile->RemoveAllListeners();
    profileList->Clear();
}
