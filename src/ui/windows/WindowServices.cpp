/*
 * Connects the window manager and the vignette to the queue's conditions and to the camera's
 * overlay events, with two small free functions between them that fit what the events pass.
 */
#include "ui/windows/WindowServices.h"

#include "camera/ExShow.h"
#include "state/conditions/ExQueueConditions.h"
#include "ui/windows/GUIManager.h"
#include "ui/windows/GUIVignette.h"
#include "ui/windows/QueueConditionWindows.h"

static void ClearTheView() { GUIManager::CloseAllWindows(true); }
static void SetVignette(bool shown) { shown ? GUIVignette::Show() : GUIVignette::Hide(); }

void WindowServices::Start() {
    ExQueueConditions::Register(QueueConditions::Windows, std::make_shared<QueueConditionWindows>());
    ExShow::Overlay::OnCloseAllWindows.AddOnce<&ClearTheView>();
    ExShow::Overlay::OnVignette.AddOnce<&SetVignette>();
}
