#pragma once

#include "ui/windows/ShowHidePanel.h"

// Darkens the screen's edges while the camera shows something. Without one in the scene nothing happens.
class GUIVignette : public ShowHidePanel {
    OBJECT(GUIVignette, ShowHidePanel)
public:
    // The first that woke.
    static GUIVignette* Main() { return main; }
    static void Show(float speed = 1);
    static void Hide(float speed = 1);

    void OnWake() override;

private:
    static inline Ref<GUIVignette> main;
};
