#include "windows/buttons/ShowUIController.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/ui/Button.h"
#include "ui/windows/GUIManager.h"

FIELDS(ShowUIController, button, Target)

void ShowUIController::OnWake() {
    if (!button || !Target)
        return Log::Error(Format("[ShowUIController: {0}] Links are not set", GetObject().Name()), this);
    button->RemoveAllListeners();
    button->OnClick.Add<&ShowUIController::ShowInterface>(this);
}

void ShowUIController::ShowInterface() {
    if (WindowBase* window = GUIManager::GetWindow(*Target.Type())) window->OpenFromButton();
}
