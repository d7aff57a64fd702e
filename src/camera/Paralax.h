#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Renderer;
}

// Scenery that shifts against the camera's movement, and hides when it sinks below a line that depends on the zoom.
class Paralax : public Component {
    OBJECT(Paralax, Component)
    void OnWake() override { startPosition = GetObject().Position(); }
    void OnLateFrame() override;
    void SetVisible(bool visible);

    Vector2 ParalaxLevel{0.1f, 0.05f};  // along the camera's right and its up
    Ref<Renderer> DisabledMesh;
    bool DisableChildObjects = false;
    Vector2 YBorder;  // along the camera's up, at zoom 0 and at zoom 1

    Vector3 startPosition;
    bool isVisible = true;
};
