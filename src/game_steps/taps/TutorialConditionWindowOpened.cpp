/*
 * Completes at once if a window of the wanted class is open, and otherwise listens for the next
 * that opens.
 */
#include "game_steps/taps/TutorialConditionWindowOpened.h"

#include "engine/object/Fields.h"
#include "ui/windows/GUIManager.h"

FIELDS(TutorialConditionWindowOpened, WindowType, Target)
CONSTANTS(TutorialConditionWindowOpened, Name)

void TutorialConditionWindowOpened::OnLoaded() {
    Base::OnLoaded();
    // Target is emptied as it is read, so its class replaces WindowType only once.
    if (const WindowBase* window = std::exchange(Target, nullptr)) WindowType = window->DynamicType();
}

std::string TutorialConditionWindowOpened::Autoname() const {
    return Base::Autoname() + ": " + (WindowType ? WindowType.Name() : "Any");
}

// One that is open may be of a derived class; one that opens later may not.
void TutorialConditionWindowOpened::Begin() {
    if (WindowType && GUIManager::IsWindowOpened(*WindowType.Type())) Complete();
    else Listen<&Self::OnWindowOpened>(GUIManager::OnWindowOpened);
}

void TutorialConditionWindowOpened::OnWindowOpened(WindowBase& window) {
    // Without a class, windows that were open before Begin don't count, only one that opens
    // afterwards.
    if (!WindowType || &window.DynamicType() == WindowType.Type()) Complete();
}
