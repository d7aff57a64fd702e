#pragma once

#include "engine/draw/Geometry.h"

namespace Engine {

// Vertices with several lists of triangles. Each attribute can be set alone; one that is missing is white, or zero.
class Mesh {
public:
    void Clear();
    // Sets the number of vertices too; a list that needs more of them is emptied.
    void SetPositions(std::span<const Vector3> positions);
    void SetUvs(std::span<const Vector2> uvs);
    void SetColors(std::span<const Color> colors);
    // Indices that are no whole triangles of the vertices there are refused with an error.
    void SetTriangles(std::span<const uint32_t> indices, size_t list = 0);
    // All at once, with one list.
    void Set(const Geometry& geometry);

    const std::vector<Vertex>& Vertices() const { return vertices; }
    size_t ListCount() const { return lists.size(); }
    const std::vector<uint32_t>& Triangles(size_t list = 0) const;
    const Bounds& GetBounds() const { return bounds; }

private:
    bool Fits(std::span<const uint32_t> indices) const;

    std::vector<Vertex> vertices;
    std::vector<std::vector<uint32_t>> lists;
    Bounds bounds;
};

}
