#pragma once

#include "engine/scene/Component.h"
#include "presentation/behaviours/IDisableInGUI.h"

// Keeps a flat picture turned to the main camera, however that or its parents turn.
class BillboardRealtime : public Component, public IDisableInGUI {
    OBJECT(BillboardRealtime, Component)
public:
    bool NullifyZ = true;

    void OnLateFrame() override;

private:
    // What the last turn went by. Turning anew would count as a move, and the camera would draw everything again.
    using Situation = std::tuple<Quaternion, uint32_t, bool>;
    std::optional<Situation> turnedFor;
};
