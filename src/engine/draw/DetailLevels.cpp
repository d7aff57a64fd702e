#include "engine/draw/DetailLevels.h"

namespace Engine {

// The arithmetic is written out, since every vertex comes by here, in unoptimised builds too.

void DetailLevels::Begin(const Geometry& geometry, const Matrix& worldToClip, Vector2 screenSize) {
    const Matrix rows = glm::transpose(worldToClip);
    const Vector4 toX = rows[0] * screenSize.x / 2.f, toY = rows[1] * screenSize.y / 2.f, toW = rows[3];
    levels.resize(geometry.vertices.size());
    pixels.resize(geometry.vertices.size());
    for (Vector2* pixel = pixels.data(); const Vertex& vertex : geometry.vertices) {
        float x = vertex.position.x, y = vertex.position.y, z = vertex.position.z;
        float nearness = 1 / (toW.x * x + toW.y * y + toW.z * z + toW.w);
        pixel->x = (toX.x * x + toX.y * y + toX.z * z + toX.w) * nearness;
        pixel->y = (toY.x * x + toY.y * y + toY.z * z + toY.w) * nearness;
        ++pixel;
    }
}

void DetailLevels::Choose(const Geometry& geometry, const Batch::Call& call, Vector2 textureSize) {
    // The finer level is held on to a little longer: soft pictures are worse than slightly busy ones.
    constexpr float mostTexelsInPixel = 1.87f;
    const Vertex* vertex = geometry.vertices.data();
    const Vector2* pixel = pixels.data();
    const uint32_t* corners = geometry.indices.data() + call.firstIndex;
    for (const uint32_t* end = corners + call.indexCount; corners < end; corners += 3) {
        uint32_t a = corners[0], b = corners[1], c = corners[2];
        float bx = pixel[b].x - pixel[a].x, by = pixel[b].y - pixel[a].y;
        float cx = pixel[c].x - pixel[a].x, cy = pixel[c].y - pixel[a].y;
        float bu = (vertex[b].uv.x - vertex[a].uv.x) * textureSize.x,
              bv = (vertex[b].uv.y - vertex[a].uv.y) * textureSize.y;
        float cu = (vertex[c].uv.x - vertex[a].uv.x) * textureSize.x,
              cv = (vertex[c].uv.y - vertex[a].uv.y) * textureSize.y;
        // The texels that a step of one pixel to the right, or up, passes; times the area, and squared.
        float ux = bu * cy - cu * by, vx = bv * cy - cv * by, uy = cu * bx - bu * cx, vy = cv * bx - bv * cx;
        float passed = std::max(ux * ux + vx * vx, uy * uy + vy * vy),
              allowed = (bx * cy - cx * by) * mostTexelsInPixel;
        float level = 0;
        for (allowed *= allowed; allowed > 0 && allowed < passed; allowed *= 4) ++level;
        levels[a] = levels[b] = levels[c] = level;
    }
}

}
