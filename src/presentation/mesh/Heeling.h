#pragma once

#include "engine/ui/MeshModifier.h"

// Shears a graphic, each side of its middle by a factor of its own.
class Heeling : public MeshModifier {
    OBJECT(Heeling, MeshModifier)
public:
    void Modify(Geometry& geometry) override;

private:
    Vector2 heelX;  // right, left
    Vector2 heelY;  // above, below
};
