/*
 * Keeps only each uv's direction from the picture's middle, turns it and puts it on the ellipse:
 * in a picture from 0 to 1 the corner (1, 1) goes to about 0.85 each way at angle 0.
 */
#include "presentation/mesh/RotateUV.h"

#include "engine/object/Fields.h"
#include "presentation/mesh/TriangleList.h"

FIELDS(RotateUV, angle)

void RotateUV::Modify(Geometry& geometry) {
    const TriangleList::Extent picture = TriangleList::Uvs(geometry);
    const Vector2 middle = (picture.min + picture.max) / 2.f, reach = picture.max - middle;
    for (Vertex& vertex : geometry.vertices) {
        const Vector2 away = vertex.uv - middle;
        const float turned = std::atan2(away.y, away.x) + glm::radians(angle);
        vertex.uv = middle + reach * Vector2(std::cos(turned), std::sin(turned));
    }
}
