/*
 * Lifts each vertex by a sine whose phase grows from addX at the right edge to addX + 2 at x = 0.
 */
#include "presentation/mesh/Radios.h"

#include "engine/object/Fields.h"
#include "presentation/mesh/TriangleList.h"

FIELDS(Radios, radios, addX)

void Radios::Modify(Geometry& geometry) {
    const float right = TriangleList::Positions(geometry).max.x;
    if (right == 0) return;
    for (Vertex& vertex : geometry.vertices)
        vertex.position.y += std::sin(addX + 2 * (right - vertex.position.x) / right) * radios;
}
