/*
 * Clips the triangles of a geometry to the filled share of a rectangle. CutToFill empties the
 * geometry and refills it from a copy: a straight filling is bounded by one half plane, a round
 * one consists of up to two sectors between two half planes each. The copy lives in a static
 * buffer, so calls must not overlap.
 */
#include "engine/ui/FillCut.h"

namespace Engine {

namespace {

// What lies on the side to which the normal points.
struct HalfPlane {
    Vector2 point, normal;

    float Depth(const Vertex& vertex) const { return glm::dot(Vector2(vertex.position) - point, normal); }
};

// A triangle that was cut twice has five corners at most.
struct Polygon {
    // A cut adds at most one corner to a convex polygon, so six are enough for three half planes.
    std::array<Vertex, 6> corners;
    uint32_t count = 0;
};

Vertex Between(const Vertex& a, const Vertex& b, float t) {
    return {Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), Lerp(a.color.ToColor(), b.color.ToColor(), t)};
}

Polygon Cut(const Polygon& polygon, const HalfPlane& kept) {
    Polygon rest;
    for (uint32_t i = 0; i < polygon.count; ++i) {
        const Vertex &from = polygon.corners[i], &to = polygon.corners[(i + 1) % polygon.count];
        // A corner on the line has depth 0 and is kept; the product is then 0 too and adds no
        // second one there. Depths of 3 and -1 cut at t = 3 / 4.
        float a = kept.Depth(from), b = kept.Depth(to);
        if (a >= 0) rest.corners[rest.count++] = from;
        if (a * b < 0) rest.corners[rest.count++] = Between(from, to, a / (a - b));
    }
    return rest;
}

void AddInside(const Geometry& from, std::initializer_list<HalfPlane> region, Geometry& to) {
    for (size_t i = 0; i + 2 < from.indices.size(); i += 3) {
        Polygon polygon;
        for (uint32_t index : std::span(from.indices).subspan(i, 3))
            polygon.corners[polygon.count++] = from.vertices[index];
        for (const HalfPlane& kept : region) polygon = Cut(polygon, kept);
        if (polygon.count < 3) continue;
        auto first = uint32_t(to.vertices.size());
        to.vertices.insert(to.vertices.end(), polygon.corners.begin(), polygon.corners.begin() + polygon.count);
        for (uint32_t corner = first + 2; corner < first + polygon.count; ++corner)
            to.indices.insert(to.indices.end(), {first, corner - 1, corner});
    }
}

// In halves, since only a sector up to 180° lies between two half planes.
void AddSector(const Geometry& from, Vector2 center, float sense, float angle, Geometry& to) {
    // 0 degrees is up. Clockwise by 270, the first half has both normals at 90 and keeps the right
    // side; the second has them at 270 and 180 and adds the lower left quarter.
    auto toward = [&](float degrees) {
        return HalfPlane{center, {sense * std::sin(glm::radians(degrees)), std::cos(glm::radians(degrees))}};
    };
    for (float start : {0.f, 180.f})
        if (angle > start) AddInside(from, {toward(start + 90), toward(std::min(angle, start + 180) - 90)}, to);
}

}

void CutToFill(Geometry& geometry, Rect whole, FillDirection direction, float amount) {
    if (amount >= 1) return;
    static Geometry uncut;
    uncut = geometry;
    geometry.Clear();
    if (amount <= 0) return;
    if (direction >= FillDirection::Clockwise)
        return AddSector(uncut, whole.Center(), direction == FillDirection::Clockwise ? 1 : -1, amount * 360, geometry);
    const Vector2 growth = std::array<Vector2, 4>{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}}[size_t(direction)];
    // Filled by 0.25 to the right, a width of 100 is cut 25 left of the center.
    AddInside(uncut, {{whole.Center() + growth * whole.Size() * (amount - 0.5f), -growth}}, geometry);
}

}
