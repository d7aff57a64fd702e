#pragma once

#include "engine/scene/Component.h"

// Shifts its object once, by up to MaxOffset either way, and leaves.
class RandomOffset : public Component {
    OBJECT(RandomOffset, Component)
public:
    Vector3 MaxOffset;

    void OnWake() override;
};
