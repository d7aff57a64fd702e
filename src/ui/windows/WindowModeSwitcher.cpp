/*
 * On waking it takes the mode of a window on its own object that is already open, then switches
 * whenever one of that object's windows opens.
 */
#include "ui/windows/WindowModeSwitcher.h"

#include "engine/object/Fields.h"
#include "ui/windows/GUIManager.h"

FIELDS(WindowModeSwitcher)

void WindowModeSwitcher::OnWake() {
    for (WindowBase* window : GetObject().GetComponents<WindowBase>())
        if (window->IsOpened()) OnWindowOpened(*window);
    GUIManager::OnWindowOpened.Add<&WindowModeSwitcher::OnWindowOpened>(this);
}

// The event is global, so windows on other objects are ignored here.
void WindowModeSwitcher::OnWindowOpened(WindowBase& window) {
    if (&window.GetObject() == &GetObject()) SetMode(window.DynamicType().name);
}
