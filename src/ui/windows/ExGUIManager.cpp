/*
 * Looks a window up in the registry and lets its actual class decide whether the entity is passed
 * on. OpenWindow drops the answer of OpenFor, so a caller can ask the window whether it is open.
 */
#include "ui/windows/ExGUIManager.h"

WindowBase* ExGUIManager::OpenWindow(const TypeInfo& type, EntityBase* entity) {
    WindowBase* window = WindowBase::GetElement(type);
    if (window) OpenFor(*window, entity);
    return window;
}

bool ExGUIManager::OpenFor(WindowBase& window, EntityBase* entity) {
    auto* entityWindow = dynamic_cast<EntityWindowBase*>(&window);
    return entityWindow ? entityWindow->Open(entity) : window.Open();
}
