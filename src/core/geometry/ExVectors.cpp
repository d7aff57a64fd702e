/*
 * Works on vectors axis by axis: interpolation along points, random scaling, snapping to a grid
 * and conversion to and from JSON.
 */
#include "core/geometry/ExVectors.h"

#include "engine/system/Math.h"
#include "engine/system/Random.h"

namespace ExVectors {

Vector3 Sign(Vector3 vector) { return {Engine::Sign(vector.x), Engine::Sign(vector.y), Engine::Sign(vector.z)}; }

Vector3 Lerp(std::span<const Vector3> points, float position) {
    if (points.empty()) return {};
    // With 4 points a position of 0.5 gives 1.5, halfway between points 1 and 2.
    float along = Clamp01(position) * float(points.size() - 1);
    auto index = FloorTo<size_t>(along);
    // At position 1 the index is already the last point, so the next one is held to it.
    return Engine::Lerp(points[index], points[std::min(index + 1, points.size() - 1)], along - float(index));
}

static float Draw(float value, float low, float high) { return Random::Range(value * low, value * high); }

// Braces keep the order of the draws.
Vector2 RandomXY(Vector2 v, float low, float high) { return {Draw(v.x, low, high), Draw(v.y, low, high)}; }
Vector3 RandomXY(Vector3 v, float low, float high) { return {RandomXY(Vector2(v), low, high), 0}; }
Vector3 RandomXZ(Vector3 v, float low, float high) { return {Draw(v.x, low, high), 0, Draw(v.z, low, high)}; }
Vector3 RandomXYZ(Vector3 v, float low, float high) { return {RandomXY(Vector2(v), low, high), Draw(v.z, low, high)}; }

Vector3 Snap(Vector3 position, Vector3 size, bool x, bool y, bool z) {
    const bool chosen[] = {x, y, z};
    for (int axis = 0; axis < 3; ++axis) {
        float& value = position[axis];
        // The size is rounded up to whole cells: 2.5 counts as 3, which is odd, so 4.2 snaps to
        // 4.5. With a size of 2 it snaps to 4.
        if (chosen[axis]) value = CeilTo(size[axis]) % 2 != 0 ? std::floor(value) + 0.5f : float(RoundTo(value));
    }
    return position;
}

JsonObject SerializeXZ(Vector3 position) { return {{"x", position.x}, {"z", position.z}}; }

// An absent axis is 0, so what SerializeXZ wrote comes back with a y of 0.
Vector3 DeserializeAsVector3(const JsonObject& json) {
    return {json.Get("x", 0.f), json.Get("y", 0.f), json.Get("z", 0.f)};
}

}
