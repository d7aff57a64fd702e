#pragma once

#include "camera/ZoomingCamera.h"

// Beside the camera. A zoom fixes the height of what is seen, so an upright screen shows a third of the width: there,
// the normal level is a farther one, and so is the level that guided steps choose, or the display's buttons would cover
// the neighbours of what they show.
class UprightZoom : public Component {
    OBJECT(UprightZoom, Component)
public:
    void OnWake() override;
    void OnFrame() override;

private:
    struct Level {
        ZoomingCamera::ZoomLevel which;
        float wide = 0, upright = 1;
    };

    void FollowScreen();

    float normalLevel = 1, nearLevel = 1;
    std::array<Level, 2> levels;
};
