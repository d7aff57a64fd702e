#pragma once

#include "engine/system/Math.h"

namespace Engine {

class DataReader;
class JsonValue;

// Indexes a vector.
enum Axis { AxisX, AxisY };
inline constexpr Axis BothAxes[] = {AxisX, AxisY};

// Two points of a rectangle, as fractions of it from the lower left corner. In data: [x, y], [minX, minY, maxX, maxY]
// or a name: "center", "left", "right", "top", "bottom", "top-left" …, "stretch", and along one edge or the middle
// "top-stretch", "bottom-stretch", "left-stretch", "right-stretch", "stretch-x", "stretch-y".
struct Anchors {
    Vector2 min{0.5f}, max{0.5f};

    static Anchors At(Vector2 point) { return {point, point}; }
    static Anchors Stretch() { return {Vector2(0), Vector2(1)}; }
    bool Stretches(Axis axis) const { return min[axis] != max[axis]; }
    Vector2 Center() const { return (min + max) * 0.5f; }
    void ReadData(const JsonValue& json, DataReader& reader);
};

// In data: one number, [horizontal, vertical], or [left, top, right, bottom].
struct Margins {
    float left = 0, top = 0, right = 0, bottom = 0;

    Vector2 Lower() const { return {left, bottom}; }
    Vector2 Upper() const { return {right, top}; }
    // Where reading begins: left and top.
    Vector2 Leading() const { return {left, top}; }
    Vector2 Sum() const { return Lower() + Upper(); }
    Rect Shrink(Rect rect) const { return Rect::Between(rect.Min() + Lower(), rect.Max() - Upper()); }
    void ReadData(const JsonValue& json, DataReader& reader);
};

}
