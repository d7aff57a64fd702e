#pragma once

#include "engine/scene/Component.h"

// On a Group of the main display: leaves while a window that dims nothing lies over it, or its edges would stick out.
class HiddenBeside : public Component {
    OBJECT(HiddenBeside, Component)
public:
    void OnLateFrame() override;

private:
    bool IsCovered() const;
};
