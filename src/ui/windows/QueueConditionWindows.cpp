#include "ui/windows/QueueConditionWindows.h"

#include "ui/windows/GUIManager.h"

bool QueueConditionWindows::IsValid() const { return !GUIManager::AnyWindowsOpened(); }

// An opening can only make it false, which needs no check.
void QueueConditionWindows::Subscribe() { GUIManager::OnWindowClosed.Add<&QueueConditionWindows::CheckWindow>(this); }

void QueueConditionWindows::Unsubscribe() {
    GUIManager::OnWindowClosed.Remove<&QueueConditionWindows::CheckWindow>(this);
}
