#pragma once

#include "engine/scene/Component.h"

// Spins its object about its own three axes.
class Rotator3D : public Component {
    OBJECT(Rotator3D, Component)
public:
    Vector3 RotationSpeed{0, 0, 15};  // degrees a second

    void OnFrame() override;
};
