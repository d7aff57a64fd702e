/*
 * Moves each vertex along x in proportion to its y, and then along y, by factors chosen from its
 * side of the mean position.
 */
#include "presentation/mesh/Heeling.h"

#include "engine/object/Fields.h"
#include "presentation/mesh/TriangleList.h"

FIELDS(Heeling, heelX, heelY)

void Heeling::Modify(Geometry& geometry) {
    const Vector2 middle = TriangleList::MeanPosition(geometry);
    for (Vertex& vertex : geometry.vertices) {
        Vector3& place = vertex.position;
        place.x += (place.x > middle.x ? heelX.x : -heelX.y) * place.y;
        // Uses the x that the line above has already moved.
        place.y += (place.y > middle.y ? heelY.x : -heelY.y) * place.x;
    }
}
