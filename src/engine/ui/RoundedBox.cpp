/*
 * Appends the vertices and triangles of a shadow, a lower edge and a body to a geometry. Each
 * shape is a series of rings with equally many points in the same order, so that Join can link two
 * of them point by point and Close can fill the innermost. The shapes lie over each other in the
 * order in which they are added.
 */
#include "engine/ui/RoundedBox.h"

namespace Engine {

RoundedBox::RoundedBox(Geometry& geometry, Rect rect, float radius, Vector2 uv, float pixel)
    : geometry(geometry), rect(rect), radius(Clamp(radius, 0, std::min(rect.width, rect.height) / 2)), pixel(pixel),
      uv(uv) {
    // So many that the chords stay within a sixth of a pixel of the arc.
    cornerPoints = 2 + CeilTo<uint32_t>(0.7f * std::sqrt(this->radius / pixel));
    // A radius of 25 pixels gives 2 + 4 = 6 points a corner and 24 a ring. The least is 2, which
    // keeps the division in AddRing from being by zero.
    ringPoints = 4 * cornerPoints;
}

void RoundedBox::AddShadow(float blur, float drop, Color color) {
    constexpr int steps = 4;
    uint32_t outer = AddRing(-blur, color.WithAlpha(0), drop);
    for (int step = 1; step <= steps; ++step) {
        float inward = float(step) / steps;
        // The alpha rises by 0, 0.16, 0.5, 0.84 and 1 of the colour's, with the half exactly on
        // the outline.
        float alpha = color.a * glm::smoothstep(0.f, 1.f, inward);
        uint32_t inner = AddRing(Lerp(-blur, blur, inward), color.WithAlpha(alpha), drop);
        Join(std::exchange(outer, inner), inner, ringPoints);
    }
    Close(outer);
}

void RoundedBox::AddLowerEdge(float height, Color color) {
    uint32_t fringe = AddRing(-pixel / 2, color.WithAlpha(0), height);
    uint32_t lower = AddRing(pixel / 2, color, height);
    uint32_t upper = AddRing(pixel / 2, color);
    // Only the sides around the two lower corners: with 6 points a corner these are 12 points and
    // 11 sides.
    Join(fringe, lower, 2 * cornerPoints - 1);
    Join(lower, upper, 2 * cornerPoints - 1);
}

// No ring covers another, so that a box fades evenly.
void RoundedBox::AddBody(Paint fill, float border, Color borderColor) {
    Paint rim = border > 0 ? Paint(borderColor) : fill;
    uint32_t outer = AddRing(-pixel / 2, rim.Clear());
    auto stepIn = [&](float inset, Paint paint) {
        uint32_t inner = AddRing(inset, paint);
        Join(std::exchange(outer, inner), inner, ringPoints);
    };
    stepIn(pixel / 2, rim);
    if (border > 0) {
        // A thinner border would put the next ring outside the one just added, and the strips
        // would overlap.
        border = std::max(border, pixel);
        stepIn(border - pixel / 2, rim);
        stepIn(border + pixel / 2, fill);
    }
    // A clear fill leaves the middle out, so only the border costs triangles.
    if (fill.top.a > 0 || fill.bottom.a > 0) Close(outer);
}

uint32_t RoundedBox::AddRing(float inset, Paint paint, float drop) {
    auto first = uint32_t(geometry.vertices.size());
    inset = std::min(inset, std::min(rect.width, rect.height) / 2);
    // Corners of all rings share a centre while the inset is below the radius: a radius of 10
    // gives 6 at an inset of 4 and 14 at -4.
    float round = std::max(radius - inset, 0.f);
    Vector2 toCorner = rect.Size() / 2.f - inset - round;
    for (float start = 180; Vector2 side : {Vector2(-1, -1), Vector2(1, -1), Vector2(1, 1), Vector2(-1, 1)}) {
        for (uint32_t i = 0; i < cornerPoints; ++i) {
            float angle = glm::radians(start + 90 * float(i) / float(cornerPoints - 1));
            Vector2 point = rect.Center() + side * toCorner + Vector2(std::cos(angle), std::sin(angle)) * round;
            // The colour goes by the height before the drop, so a lowered ring keeps its gradient.
            Color color = Lerp(paint.bottom, paint.top, (point.y - rect.y) / rect.height);
            geometry.vertices.push_back({{point.x, point.y - drop, 0}, uv, color});
        }
        start += 90;
    }
    return first;
}

void RoundedBox::Join(uint32_t ring, uint32_t other, uint32_t sides) {
    for (uint32_t i = 0; i < sides; ++i) {
        uint32_t next = (i + 1) % ringPoints;
        geometry.indices.insert(geometry.indices.end(),
                                {ring + i, ring + next, other + next, ring + i, other + next, other + i});
    }
}

// A fan from the first point, which works because a ring is convex.
void RoundedBox::Close(uint32_t ring) {
    for (uint32_t i = 2; i < ringPoints; ++i)
        geometry.indices.insert(geometry.indices.end(), {ring, ring + i - 1, ring + i});
}

}
