#pragma once

#include "engine/scene/Component.h"

class ModeSwitcher;

// Follows the pointer, in mode 1 while that is held and in mode 0 otherwise. Its object lies in the plane of the
// interface's camera, where nothing is drawn: its pictures stand some way ahead of it.
class CustomCursor : public Component {
    OBJECT(CustomCursor, Component)
public:
    void OnFrame() override;

private:
    Ref<ModeSwitcher> Modes;
};
