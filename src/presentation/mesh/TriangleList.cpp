/*
 * Folds the corners named by the index list into a bounding box or a mean, with one template
 * serving positions and texture coordinates through a member pointer.
 */
#include "presentation/mesh/TriangleList.h"

namespace TriangleList {

template <class Point> static Extent ExtentOf(const Geometry& geometry, Point Vertex::*member) {
    // Inverted infinities let the first corner set both bounds; without indices they would come
    // back unchanged.
    Extent extent{Vector2(INFINITY), Vector2(-INFINITY)};
    for (uint32_t corner : geometry.indices) {
        const Vector2 point(geometry.vertices[corner].*member);
        extent = {glm::min(extent.min, point), glm::max(extent.max, point)};
    }
    return extent;
}

Extent Positions(const Geometry& geometry) { return ExtentOf(geometry, &Vertex::position); }
Extent Uvs(const Geometry& geometry) { return ExtentOf(geometry, &Vertex::uv); }

Vector2 MeanPosition(const Geometry& geometry) {
    Vector2 sum;
    for (uint32_t corner : geometry.indices) sum += Vector2(geometry.vertices[corner].position);
    return sum / float(geometry.indices.size());
}

}
