#pragma once

#include "engine/scene/Component.h"

// Keeps its object on the ground in the middle of the view.
class CameraSpaceParticles : public Component {
    OBJECT(CameraSpaceParticles, Component)
public:
    void OnLateFrame() override;
};
