#pragma once

// Uniform Catmull-Rom paths.
namespace Engine::Spline {

// The points with one more at each end: mirrored outward, or those that close the loop when first and last coincide.
std::vector<Vector3> ControlPoints(std::span<const Vector3> points);
// Every section takes an equal share of 0..1; beyond that the outer sections go on.
Vector3 PointAt(std::span<const Vector3> controlPoints, float t);

}
