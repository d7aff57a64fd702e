#pragma once

#include "engine/scene/Component.h"

// Keeps its object upright while the parent turns.
class LookDown : public Component {
    OBJECT(LookDown, Component)
public:
    void Look() { GetObject().SetRotation({}); }

    void OnStart() override { Look(); }
    void OnFrame() override { Look(); }
};
