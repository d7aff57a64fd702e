#pragma once

#include "engine/ui/MeshModifier.h"

// Bends a graphic along a sine arc.
class Radios : public MeshModifier {
    OBJECT(Radios, MeshModifier)
public:
    void Modify(Geometry& geometry) override;

private:
    float radios = 15;   // the arc's height
    float addX = -0.4f;  // its phase, in radians
};
