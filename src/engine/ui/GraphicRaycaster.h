#pragma once

#include "engine/ui/Raycaster.h"

namespace Engine {

class Canvas;

// Finds the widgets under a point, in the canvases at and below its object that have no nearer one.
class GraphicRaycaster : public Raycaster {
    OBJECT(GraphicRaycaster, Raycaster)
public:
    // What a finger needs in either direction, in pixels.
    static float FingerSize();

    void Raycast(const PointerEvent& pointer, std::vector<RaycastResult>& results) override;

private:
    void RaycastCanvas(Canvas& canvas, Vector2 point, std::vector<RaycastResult>& results);
};

}
