/*
 * Keeps vertices and lists of triangles in step, so that a stored index points at a vertex that is
 * there. SetPositions() decides how many vertices there are; uvs and colours fill what exists, and
 * so are set after it. Fits() guards the lists, both when one is set and when the vertices become
 * fewer.
 */
#include "engine/draw/Mesh.h"

#include "engine/system/Log.h"

namespace Engine {

void Mesh::Clear() {
    vertices.clear();
    // The lists are emptied but stay, so ListCount() doesn't change.
    for (auto& list : lists) list.clear();
    bounds = {};
}

void Mesh::SetPositions(std::span<const Vector3> positions) {
    bool shrinks = positions.size() < vertices.size();
    vertices.resize(positions.size());
    for (size_t i = 0; i < positions.size(); ++i) vertices[i].position = positions[i];
    bounds = BoundsOf(vertices);
    for (auto& list : lists)
        if (shrinks && !Fits(list)) list.clear();
}

void Mesh::SetUvs(std::span<const Vector2> uvs) {
    for (size_t i = 0; i < vertices.size(); ++i) vertices[i].uv = i < uvs.size() ? uvs[i] : Vector2();
}

void Mesh::SetColors(std::span<const Color> colors) {
    for (size_t i = 0; i < vertices.size(); ++i) vertices[i].color = i < colors.size() ? colors[i] : Color::White;
}

void Mesh::SetTriangles(std::span<const uint32_t> indices, size_t list) {
    if (!Fits(indices)) return Log::Error(Format("These are no triangles of a mesh of {0} vertices", vertices.size()));
    if (list >= lists.size()) lists.resize(list + 1);
    lists[list].assign(indices.begin(), indices.end());
}

void Mesh::Set(const Geometry& geometry) {
    lists.resize(1);
    // Emptied first, since SetTriangles() leaves the list alone when it refuses, and the old
    // indices may lie beyond the new vertices.
    lists[0].clear();
    vertices = geometry.vertices;
    bounds = BoundsOf(vertices);
    SetTriangles(geometry.indices);
}

const std::vector<uint32_t>& Mesh::Triangles(size_t list) const {
    static const std::vector<uint32_t> none;
    return list < lists.size() ? lists[list] : none;
}

bool Mesh::Fits(std::span<const uint32_t> indices) const {
    return indices.size() % 3 == 0 && (indices.empty() || std::ranges::max(indices) < vertices.size());
}

}
