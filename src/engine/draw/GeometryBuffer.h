#pragma once

namespace Engine {

struct Geometry;

// Triangles on the graphics card.
class GeometryBuffer {
public:
    GeometryBuffer();
    GeometryBuffer(const GeometryBuffer&) = delete;
    ~GeometryBuffer();

    void Set(const Geometry& geometry, const std::vector<float>& detailLevels);
    // Gives the number of draw calls.
    int Draw(uint32_t firstIndex, uint32_t indexCount) const;

private:
    unsigned layout = 0, vertices = 0, levels = 0, indices = 0;
};

}
