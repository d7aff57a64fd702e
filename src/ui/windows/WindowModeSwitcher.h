#pragma once

#include "presentation/switching/ModeSwitcher.h"

class WindowBase;

// For an object that is several windows: it takes the look of the one that was opened last. Its modes are named after
// their classes.
class WindowModeSwitcher : public ModeSwitcher {
    OBJECT(WindowModeSwitcher, ModeSwitcher)
public:
    void OnWake() override;

private:
    void OnWindowOpened(WindowBase& window);
};
