#include "online/profiles/UIProfilesMenu.h"

#include "engine/object/Fields.h"
#include "ui/windows/GUIManager.h"

FIELDS(UIProfilesMenu)

void UIProfilesMenu::Show() { GUIManager::OpenWindow<UIProfilesMenu>(); }
