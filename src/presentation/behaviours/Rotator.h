#pragma once

#include "engine/scene/Component.h"

// Spins its object about its own z axis.
class Rotator : public Component {
    OBJECT(Rotator, Component)
public:
    float RotationSpeed = 15;  // degrees a second

    void OnFrame() override;
};
