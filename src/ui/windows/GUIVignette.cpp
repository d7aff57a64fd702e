/*
 * Static calls fade whichever panel woke first; a panel that wakes later doesn't replace it.
 */
#include "ui/windows/GUIVignette.h"

#include "engine/object/Fields.h"

FIELDS(GUIVignette)

void GUIVignette::OnWake() {
    if (!main) main = this;
    ShowHidePanel::OnWake();
}

void GUIVignette::Show(float speed) {
    if (main) main->SetVisible(true, speed);
}

void GUIVignette::Hide(float speed) {
    if (main) main->SetVisible(false, speed);
}
