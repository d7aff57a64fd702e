#pragma once

#include "engine/scene/Component.h"

// Marks an extra camera that must draw like the world's: flat pictures by their depth along the view, and no depth
// picture. Every camera of the engine does, so the mark only leaves again.
class FakeOrthoCamera : public Component {
    OBJECT(FakeOrthoCamera, Component)
    void OnWake() override { Destroy(this); }
};
