/*
 * Completes at once if the window is missing, not open or already closing, and otherwise listens
 * for the manager's report of a closing.
 */
#include "game_steps/taps/TutorialConditionWindowClosed.h"

#include "engine/object/Fields.h"
#include "ui/windows/GUIManager.h"

FIELDS(TutorialConditionWindowClosed, WindowType)
CONSTANTS(TutorialConditionWindowClosed, Name)

std::string TutorialConditionWindowClosed::Autoname() const {
    return Base::Autoname() + ": " + (WindowType ? WindowType.Name() : "None");
}

void TutorialConditionWindowClosed::Begin() {
    if (!WindowType) return;
    const WindowBase* window = GUIManager::GetWindow(*WindowType.Type());
    if (window && window->IsOpened() && !window->IsClosing()) Listen<&Self::OnWindowClosed>(GUIManager::OnWindowClosed);
    else Complete();
}

void TutorialConditionWindowClosed::OnWindowClosed(WindowBase& window) {
    // Only the exact class counts; the closing of a window of a derived class is ignored.
    if (&window.DynamicType() == WindowType.Type()) Complete();
}
