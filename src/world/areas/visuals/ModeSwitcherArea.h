#pragma once

#include "engine/scene/Component.h"

class Area;
class ModeSwitcher;

// Sets mode 1 when its area tells that it is open, and 0 when it tells that it is locked.
class ModeSwitcherArea : public Component {
    OBJECT(ModeSwitcherArea, Component)
public:
    Ref<ModeSwitcher> Switcher;
    Ref<::Area> Area;

    void OnUnlock(bool open);

private:
    void OnEnable() override;
    void OnDisable() override;
};
