/*
 * Sets the camera's frame rate on a click and keeps the ticks of all enabled choices in agreement.
 * The enabled buttons share one static list, and the clicked one walks it, so the old choice loses
 * its tick as the new one gains it.
 */
#include "windows/settings/FPSSetButton.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

FIELDS(FPSSetButton, Button, TargetFPS, ActiveMark)

void FPSSetButton::OnLoaded() {
    if (!Button) Button = GetComponent<Engine::Button>();
}

void FPSSetButton::OnEnable() {
    Button->OnClick.Add<&FPSSetButton::ApplyFPS>(this);
    activeButtons.push_back(this);
    RefreshTick();
}

void FPSSetButton::OnDisable() {
    Button->RemoveAllListeners();
    // Entries whose button is already gone are dropped along with this one.
    std::erase_if(activeButtons, [this](const auto& button) { return !button || button == this; });
}

void FPSSetButton::RefreshTick() {
    const GameCamera* camera = GameCamera::Instance();
    // Without a camera no choice is ticked.
    ActiveMark->GetObject().SetActive(camera && camera->TargetFPS() == TargetFPS);
}

void FPSSetButton::ApplyFPS() {
    if (GameCamera* camera = GameCamera::Instance()) camera->SetTargetFPS(TargetFPS);
    for (FPSSetButton* button : activeButtons)
        if (button) button->RefreshTick();
}
