/*
 * Finds each vertex's share of the box along the chosen axis, and blends the two colours by it.
 */
#include "presentation/mesh/Gradient2.h"

#include "engine/object/Fields.h"
#include "presentation/mesh/TriangleList.h"

FIELDS(Gradient2, GradientType, Offset, StartColor, EndColor)

void Gradient2::Modify(Geometry& geometry) {
    if (GradientType != Type::Vertical && GradientType != Type::Horizontal) return;
    const int axis = GradientType == Type::Horizontal ? 0 : 1;
    const TriangleList::Extent box = TriangleList::Positions(geometry);
    const float length = box.Size()[axis];
    for (Vertex& vertex : geometry.vertices) {
        // With an Offset of 0.25 the middle gets 0.25 and the far end 0.75. A box without length
        // would divide by zero, and takes EndColor throughout.
        const float share = length > 0 ? (vertex.position[axis] - box.min[axis]) / length - Offset : 0;
        vertex.color = Lerp(EndColor, StartColor, share);
    }
}
