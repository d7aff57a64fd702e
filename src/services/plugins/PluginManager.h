#pragma once

#include "engine/scene/Component.h"

// Keeps its children asleep until the first profile has loaded, so that each of them starts with a player.
// They wake from the last to the first.
class PluginManager : public Component {
    OBJECT(PluginManager, Component)
public:
    void OnWake() override;

private:
    void Release();
    void SetChildrenActive(bool active);
};
