#pragma once

#include "engine/system/Json.h"

namespace ExVectors {

inline Vector3 SetY(Vector3 vector, float y) { return {vector.x, y, vector.z}; }
inline Vector3 SetZ(Vector3 vector, float z) { return {vector.x, vector.y, z}; }
inline Vector2 xz(Vector3 vector) { return {vector.x, vector.z}; }
inline Vector3 Abs(Vector3 vector) { return glm::abs(vector); }
// Zero counts as positive.
Vector3 Sign(Vector3 vector);

// Along a line whose points are spread evenly over 0 to 1.
Vector3 Lerp(std::span<const Vector3> points, float position);

// Each named axis between its value times low and times high; the other one is 0.
Vector2 RandomXY(Vector2 vector, float low, float high);
Vector3 RandomXY(Vector3 vector, float low, float high);
Vector3 RandomXZ(Vector3 vector, float low, float high);
Vector3 RandomXYZ(Vector3 vector, float low, float high);

// The centre of a thing of that size on the grid: in the middle of a cell when it covers an odd number, else on a line.
Vector3 Snap(Vector3 position, Vector3 size, bool x, bool y, bool z);

JsonObject SerializeXZ(Vector3 position);
Vector3 DeserializeAsVector3(const JsonObject& json);

}
