#include "windows/parts/HiddenBeside.h"

#include "engine/object/Fields.h"
#include "engine/ui/Group.h"
#include "ui/windows/GUIManager.h"

FIELDS(HiddenBeside, window)

void HiddenBeside::OnWake() {
    GUIManager::OnWindowOpened.Add<&HiddenBeside::Follow>(this);
    GUIManager::OnWindowClosed.Add<&HiddenBeside::Follow>(this);
}

void HiddenBeside::Follow(WindowBase&) {
    const bool isCovered = window && GUIManager::IsWindowOpened(*window.Type());
    auto* group = GetComponent<Group>();
    group->SetAlpha(isCovered ? 0 : 1);
    group->SetTouchable(!isCovered);
}
