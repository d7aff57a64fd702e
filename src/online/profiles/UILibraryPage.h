#pragma once

#include "online/profiles/UIProfilesMenuPage.h"

namespace Engine {
class Button;
}

// The profiles, and the way to a new one.
class UILibraryPage : public UIProfilesMenuPage {
    OBJECT(UILibraryPage, UIProfilesMenuPage)
public:
    void ShowPage() override;
    void ReDrawPage() override;
    void DeInit() override;

private:
    Ref<GUIList> profileList;
    Ref<Button> createNewProfile;
};
