/*
 * Computes smooth curves through given points: ControlPoints adds the outer neighbours, and
 * PointAt then blends four controls in a row.
 */
#include "engine/anim/Spline.h"

#include "engine/system/Math.h"

namespace Engine::Spline {

std::vector<Vector3> ControlPoints(std::span<const Vector3> points) {
    if (points.empty()) return {};
    // Four copies make one section that stays on the point.
    if (points.size() == 1) return std::vector<Vector3>(4, points[0]);
    Vector3 second = points[1], lastButOne = points[points.size() - 2];
    bool closed = SamePosition(points.front(), points.back());

    // Points 0 and 1 get -1 in front, which carries on the line between them.
    std::vector<Vector3> controls{closed ? lastButOne : 2.f * points.front() - second};
    controls.insert(controls.end(), points.begin(), points.end());
    controls.push_back(closed ? second : 2.f * points.back() - lastButOne);
    return controls;
}

Vector3 PointAt(std::span<const Vector3> controlPoints, float t) {
    int sections = int(controlPoints.size()) - 3;
    if (sections < 1) return controlPoints.empty() ? Vector3() : controlPoints[controlPoints.size() / 2];
    int section = Clamp(FloorTo(t * sections), 0, sections - 1);
    // With 5 controls there are 2 sections, so t 0.75 is the middle of the second. Only the
    // section is clamped, so u may leave 0..1.
    float u = t * sections - section;
    Vector3 a = controlPoints[section], b = controlPoints[section + 1];
    Vector3 c = controlPoints[section + 2], d = controlPoints[section + 3];
    // Gives b at u 0 and c at u 1, so sections join.
    return b + 0.5f * u * (c - a + u * (2.f * a - 5.f * b + 4.f * c - d + u * (3.f * (b - c) + d - a)));
}

}
