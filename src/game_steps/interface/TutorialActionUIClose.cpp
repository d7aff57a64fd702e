#include "game_steps/interface/TutorialActionUIClose.h"

#include "engine/object/Fields.h"
#include "ui/windows/GUIManager.h"

FIELDS(TutorialActionUIClose, Target, WindowType)
CONSTANTS(TutorialActionUIClose, Name)

void TutorialActionUIClose::Begin() {
    const uint32_t begun = Phase();
    WindowBase* window = WindowType ? WindowBase::FindElement(*WindowType.Type()) : Target.Get();
    // One that is named and isn't there must not stand for all.
    if (!Target.Id() && WindowType.Name().empty()) GUIManager::CloseAllWindows(true);
    else if (window && window->IsOpened()) window->Close();
    if (IsStillIn(begun)) Complete();
}
