#pragma once

#include "core/platform/PlatformType.h"
#include "engine/scene/Component.h"

// Removes its object from builds for other stores. As the object's first part, it does so before the others wake.
class Plugin : public Component {
    OBJECT(Plugin, Component)
public:
    void OnWake() override;

private:
    std::vector<PlatformType> platforms;
};
