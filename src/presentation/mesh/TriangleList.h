#pragma once

#include "engine/draw/Geometry.h"

// Measures of a geometry that isn't empty, over the corners of its triangles: one that two of them share counts twice,
// and a vertex of none doesn't count.
namespace TriangleList {

struct Extent {
    Vector2 min, max;
    Vector2 Size() const { return max - min; }
};

Extent Positions(const Geometry& geometry);
// Only of its own picture, wherever in the sheet that lies.
Extent Uvs(const Geometry& geometry);
Vector2 MeanPosition(const Geometry& geometry);

}
