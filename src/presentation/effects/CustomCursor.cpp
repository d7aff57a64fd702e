/*
 * Each frame picks the mode and puts the object where the interface's camera sees the pointer;
 * without that camera only the mode changes.
 */
#include "presentation/effects/CustomCursor.h"

#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "presentation/switching/ModeSwitcher.h"
#include "ui/windows/GUIManager.h"

FIELDS(CustomCursor, Modes)

void CustomCursor::OnFrame() {
    if (Modes) Modes->SetMode(Input::PointerHeld() ? 1 : 0);
    if (const Camera* camera = GUIManager::GetCamera())
        GetObject().SetPosition(camera->ScreenToWorld(Vector3(Input::PointerPosition(), 0)));
}
