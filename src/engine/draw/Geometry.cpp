/*
 * Fills the vertex and index lists of drawn triangles, packs colours into bytes and measures the
 * space that vertices take up.
 */
#include "engine/draw/Geometry.h"

namespace Engine {

// Rounds to the nearest step, so 0.5 becomes 128. What lies outside 0 to 1 is cut to the ends, and
// a NaN fails the first test and gives 0.
static uint8_t ToByte(float part) { return part > 0 ? part < 1 ? uint8_t(part * 255 + 0.5f) : 255 : 0; }
// Multiplying by 255 changes nothing, as (a * 255 + 127) / 255 is a again.
static uint8_t Product(uint8_t a, uint8_t b) { return uint8_t((a * b + 127) / 255); }

Color32::Color32(Color color) : Color32(ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)) {}

Color32 Color32::operator*(Color32 other) const {
    return {Product(r, other.r), Product(g, other.g), Product(b, other.b), Product(a, other.a)};
}

void Geometry::Clear() {
    vertices.clear();
    indices.clear();
}

void Geometry::AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
    auto first = uint32_t(vertices.size());
    vertices.insert(vertices.end(), {a, b, c, d});
    // The two triangles share the edge from a to c: a quad after four vertices gets 4, 5, 6 and 6,
    // 7, 4. GeometryBuffer::Draw counts on these six indices staying together.
    indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

void Geometry::AddQuad(Rect place, Rect uv, Color32 color) {
    float right = place.x + place.width, top = place.y + place.height, u = uv.x + uv.width, v = uv.y + uv.height;
    AddQuad({{place.x, place.y, 0.f}, {uv.x, uv.y}, color}, {{place.x, top, 0.f}, {uv.x, v}, color},
            {{right, top, 0.f}, {u, v}, color}, {{right, place.y, 0.f}, {u, uv.y}, color});
}

Bounds BoundsOf(std::span<const Vertex> vertices) {
    if (vertices.empty()) return {};
    // Starts from a real vertex, as starting from zero would pull the origin into the bounds.
    Vector3 min = vertices[0].position, max = min;
    for (const Vertex& vertex : vertices) {
        min = glm::min(min, vertex.position);
        max = glm::max(max, vertex.position);
    }
    return Bounds::Between(min, max);
}

}
