#pragma once

#include "engine/scene/Component.h"

// Beside the camera. A zoom fixes the height of what is seen, so an upright screen shows a third of the width: there,
// the normal level is a farther one.
class UprightZoom : public Component {
    OBJECT(UprightZoom, Component)
public:
    void OnWake() override;
    void OnFrame() override;

private:
    void FollowScreen();

    float normalLevel = 1;
    float wideLevel = 0;
};
