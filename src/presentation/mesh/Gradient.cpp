/*
 * Colours each vertex by its height between the lowest and the highest one: at 30 between 10 and
 * 50 it gets half of each colour.
 */
#include "presentation/mesh/Gradient.h"

#include "engine/object/Fields.h"
#include "presentation/mesh/TriangleList.h"

FIELDS(Gradient, topColor, bottomColor)

void Gradient::Modify(Geometry& geometry) {
    const auto [min, max] = TriangleList::Positions(geometry);
    for (Vertex& vertex : geometry.vertices)
        vertex.color = Lerp(bottomColor, topColor, InverseLerp(min.y, max.y, vertex.position.y));
}
