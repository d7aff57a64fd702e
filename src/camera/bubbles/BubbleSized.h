#pragma once

#include "engine/scene/Component.h"

// Keeps its object as large as a bubble is, however near the camera.
class BubbleSized : public Component {
    OBJECT(BubbleSized, Component)
public:
    void OnEnable() override { Fit(); }
    void OnLateFrame() override { Fit(); }

private:
    void Fit();
};
