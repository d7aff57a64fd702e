#pragma once

#include "engine/ui/MeshModifier.h"

// Paints a graphic from EndColor at its left or bottom to StartColor at its right or top, in place of its own.
class Gradient2 : public MeshModifier {
    OBJECT(Gradient2, MeshModifier)
public:
    enum class Type { Vertical, Horizontal };

    void Modify(Geometry& geometry) override;

private:
    Type GradientType = Type::Vertical;
    float Offset = 0;  // the share that keeps EndColor; the whole blend moves by it
    Color StartColor = Color::White, EndColor = Color::Black;
};
ENUM(Gradient2::Type, Vertical, Horizontal)
