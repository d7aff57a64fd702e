#include "game_steps/interface/TutorialActionUIClose.h"

#include "engine/object/Fields.h"
#include "ui/windows/GUIManager.h"

FIELDS(TutorialActionUIClose, Target, WindowType)
CONSTANTS(TutorialActionUIClose, Name)

void TutorialActionUIClose::Begin() {
    const uint32_t begun = Phase();
    if (!Target && !WindowType) {
        GUIManager::CloseAllWindows(true);
    } else {
        WindowBase* window = Target ? Target.Get() : WindowBase::FindElement(*WindowType.Type());
        if (window && window->IsOpened()) window->Close();
    }
    if (IsStillIn(begun)) Complete();
}
