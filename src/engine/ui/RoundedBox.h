#pragma once

#include "engine/draw/Geometry.h"

namespace Engine {

// Builds plain shapes from rings around a rectangle with round corners. Edges are smoothed by a fringe a pixel wide,
// so they need no texture and are sharp at every size.
class RoundedBox {
public:
    // A colour from the top of the box down to its bottom.
    struct Paint {
        Paint(Color color) : top(color), bottom(color) {}
        Paint(Color top, Color bottom) : top(top), bottom(bottom) {}
        Paint Clear() const { return {top.WithAlpha(0), bottom.WithAlpha(0)}; }

        Color top, bottom;
    };

    // The uv is that of a white spot; a pixel is measured in the rectangle's units.
    RoundedBox(Geometry& geometry, Rect rect, float radius, Vector2 uv, float pixel);

    void AddShadow(float blur, float drop, Color color);
    // What would show of a second box that lies that much lower.
    void AddLowerEdge(float height, Color color);
    void AddBody(Paint fill, float border, Color borderColor);

private:
    // Each gives its first vertex. A ring begins with the two lower corners.
    uint32_t AddRing(float inset, Paint paint, float drop = 0);
    void Join(uint32_t ring, uint32_t other, uint32_t sides);
    void Close(uint32_t ring);

    Geometry& geometry;
    Rect rect;
    float radius, pixel;
    Vector2 uv;
    uint32_t cornerPoints, ringPoints;
};

}
