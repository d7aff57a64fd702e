#pragma once

#include "engine/ui/MeshModifier.h"

// Turns the picture inside a graphic. The corners come to lie on the ellipse within the picture, so no turn reaches
// beyond it, and it is shown enlarged also at the angle 0.
class RotateUV : public MeshModifier {
    OBJECT(RotateUV, MeshModifier)
public:
    void Modify(Geometry& geometry) override;

private:
    float angle = 0;
};
