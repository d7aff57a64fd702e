#pragma once

#include "online/profiles/UIProfilesMenuPage.h"

// The logins to social networks, and the profiles.
class UIHomePage : public UIProfilesMenuPage {
    OBJECT(UIHomePage, UIProfilesMenuPage)
public:
    void ShowPage() override;
    void DeInit() override;

private:
    Ref<GUIList> socialLogins, profileList;
};
