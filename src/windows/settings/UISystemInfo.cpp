/*
 * Opens the window through the manager and sets its text afterwards; if no window comes back, the
 * text is dropped.
 */
#include "windows/settings/UISystemInfo.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "ui/windows/GUIManager.h"

FIELDS(UISystemInfo, closeButton, infoText)

void UISystemInfo::OnWake() { closeButton->OnClick.AddOnce<&WindowBase::CloseAll>(this); }

void UISystemInfo::Show(const std::string& text) {
    if (auto* window = GUIManager::OpenWindow<UISystemInfo>()) window->infoText->SetText(text);
}
