#pragma once

#include "online/profiles/UIProfilesMenuPage.h"

namespace Engine {
class Button;
class Text;
}

// The profile in use: its id, and the way to delete it.
class UIProfileInfoPage : public UIProfilesMenuPage {
    OBJECT(UIProfileInfoPage, UIProfilesMenuPage)
public:
    void ShowPage() override;
    void DeInit() override;

private:
    Ref<Text> loginNameText;
    Ref<Button> logOutBtn, deleteProfileBtn;
    Ref<GUIList> socList;
    Ref<SceneObject> details;  // shown once the profile is known
};
