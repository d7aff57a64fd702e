#pragma once

#include "engine/draw/Batch.h"

namespace Engine {

// Which of its texture's ever smaller levels each triangle shows. Choosing it for every pixel would be a fifth of a
// software rasteriser's work, and only a long triangle in perspective would look the better for it.
class DetailLevels {
public:
    void Begin(const Geometry& geometry, const Matrix& worldToClip, Vector2 screenSize);
    void Choose(const Geometry& geometry, const Batch::Call& call, Vector2 textureSize);
    const std::vector<float>& OfVertices() const { return levels; }

private:
    std::vector<Vector2> pixels;
    std::vector<float> levels;
};

}
