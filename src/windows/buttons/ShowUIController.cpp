/*
 * Makes a click open a window: the one of the class in Target or, with BankPage set, the bank at
 * the page of ItemID.
 */
#include "windows/buttons/ShowUIController.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/ui/Button.h"
#include "state/items/Item.h"
#include "state/items/ItemData.h"
#include "ui/windows/GUIManager.h"
#include "windows/bank/UIBank.h"

FIELDS(ShowUIController, button, Target, BankPage, ItemID)
METHODS(ShowUIController, ShowInterface)

void ShowUIController::OnWake() {
    // The bank is opened without reading Target, but the button is hooked up only if Target is
    // set.
    if (!Target) return Log::Error(Format("[ShowUIController: {0}] Links are not set", GetObject().Name()), this);
    if (!button) return;
    button->RemoveAllListeners();
    button->OnClick.Add<&ShowUIController::ShowInterface>(this);
}

void ShowUIController::ShowInterface() {
    if (BankPage) UIBank::ShowBankPage(ItemID ? ItemID->id : Item::NoKind);
    else if (WindowBase* window = GUIManager::GetWindow(*Target.Type())) window->OpenFromButton();
}
