#pragma once

#include "core/data/TypeSerialized.h"
#include "engine/scene/Component.h"

class WindowBase;

// On a Group of the main display over which that window lies: it leaves while the window is open, or its edges would
// stick out.
class HiddenBeside : public Component {
    OBJECT(HiddenBeside, Component)
public:
    void OnWake() override;

private:
    void Follow(WindowBase&);

    TypeSerialized window;
};
