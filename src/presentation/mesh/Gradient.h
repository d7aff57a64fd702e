#pragma once

#include "engine/ui/MeshModifier.h"

// Paints a graphic from one colour at its bottom to another at its top, in place of its own.
class Gradient : public MeshModifier {
    OBJECT(Gradient, MeshModifier)
public:
    void Modify(Geometry& geometry) override;

private:
    Color topColor = Color::White, bottomColor = Color::Black;
};
