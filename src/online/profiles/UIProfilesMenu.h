#pragma once

#include "ui/windows/WindowBase.h"

// The player's profiles on the profile service, with their saves.
class UIProfilesMenu : public WindowBase {
    OBJECT(UIProfilesMenu, WindowBase)
public:
    static void Show();
};
