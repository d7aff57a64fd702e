#pragma once

// x right, y up, z forward; angles in degrees.
namespace Engine {

// The program's one way from a real number to a whole one: beyond the type's range it is clamped, and NaN gives 0.
template <std::integral Whole = int> constexpr Whole TruncateTo(double value) {
    using Limits = std::numeric_limits<Whole>;
    if (value != value) return 0;
    return value >= double(Limits::max())   ? Limits::max()
           : value <= double(Limits::min()) ? Limits::min()
                                            : Whole(value);
}
// Halves go to the even neighbour.
template <std::integral Whole = int> Whole RoundTo(double value) { return TruncateTo<Whole>(std::nearbyint(value)); }
template <std::integral Whole = int> Whole FloorTo(double value) { return TruncateTo<Whole>(std::floor(value)); }
template <std::integral Whole = int> Whole CeilTo(double value) { return TruncateTo<Whole>(std::ceil(value)); }

// Defined also for low > high: low is asked first.
template <class T> constexpr T Clamp(T value, std::type_identity_t<T> low, std::type_identity_t<T> high) {
    return value < low ? low : value > high ? high : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0, 1); }
constexpr float Sign(float value) { return value < 0 ? -1.f : 1.f; }

template <class T> T LerpUnclamped(const T& from, const std::type_identity_t<T>& to, float t) {
    return from + (to - from) * t;
}
template <class T> T Lerp(const T& from, const std::type_identity_t<T>& to, float t) {
    return LerpUnclamped(from, to, Clamp01(t));
}
float InverseLerp(float from, float to, float value);
// Into 0 up to, but without, the length.
float Repeat(float value, float length);
// By the shortest way.
float DeltaAngle(float from, float to);
float LerpAngle(float from, float to, float t);
float MoveTowards(float from, float to, float maxStep);

inline const Vector3 AxisRight{1, 0, 0}, AxisUp{0, 1, 0}, AxisForward{0, 0, 1};

Vector3 MoveTowards(Vector3 from, Vector3 to, float maxStep);
// Zero for a vector too short to have a direction.
Vector3 Normalized(Vector3 vector);
Vector3 ClampMagnitude(Vector3 vector, float maxLength);
bool SamePosition(Vector3 a, Vector3 b);

// x pitch (positive looks down), y yaw (positive turns +z toward +x), z roll; applied roll, pitch, yaw.
Quaternion FromEuler(Vector3 angles);
// Each angle from 0 up to 360.
Vector3 ToEuler(Quaternion rotation);
// The rotation whose +z is forward; none for a zero vector.
Quaternion LookRotation(Vector3 forward, Vector3 up = AxisUp);
Quaternion Slerp(Quaternion from, Quaternion to, float t);

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    explicit Color(Vector4 parts) : Color(parts.x, parts.y, parts.z, parts.w) {}
    // "#rrggbb" or "#rrggbbaa".
    static std::optional<Color> FromText(std::string_view text);
    std::string ToText() const;

    Vector4 Parts() const { return {r, g, b, a}; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    Color operator+(Color other) const { return Color(Parts() + other.Parts()); }
    Color operator-(Color other) const { return Color(Parts() - other.Parts()); }
    Color operator*(Color other) const { return Color(Parts() * other.Parts()); }
    Color operator*(float factor) const { return Color(Parts() * factor); }
    // Equal but for rounding.
    bool operator==(const Color& other) const;

    static const Color White, Black, Clear;
};
inline constexpr Color Color::White{1, 1, 1}, Color::Black{0, 0, 0}, Color::Clear{0, 0, 0, 0};

// The lower edges belong to it, the upper ones don't.
template <class Number> struct RectOf {
    using Point = glm::vec<2, Number>;
    Number x = 0, y = 0, width = 0, height = 0;

    static RectOf Between(Point min, Point max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
    Point Min() const { return {x, y}; }
    Point Max() const { return {x + width, y + height}; }
    Point Size() const { return {width, height}; }
    Vector2 Center() const { return Vector2(Min()) + Vector2(Size()) * 0.5f; }
    bool Contains(Point p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    bool Overlaps(const RectOf& o) const {
        return o.x < x + width && x < o.x + o.width && o.y < y + height && y < o.y + o.height;
    }
    bool operator==(const RectOf&) const = default;
};
using Rect = RectOf<float>;
using RectInt = RectOf<int>;

struct Ray {
    Vector3 origin, direction = AxisForward;

    Vector3 At(float distance) const { return origin + direction * distance; }
    // Negative behind the origin, and 0 for a ray that runs along the plane.
    float DistanceToPlane(Vector3 normal, Vector3 point) const;
};

// A box along the axes; its faces belong to it.
struct Bounds {
    Vector3 center, size;

    static Bounds Between(Vector3 min, Vector3 max) { return {(min + max) * 0.5f, max - min}; }
    Vector3 Extents() const { return size * 0.5f; }
    Vector3 Min() const { return center - Extents(); }
    Vector3 Max() const { return center + Extents(); }
    bool Contains(Vector3 point) const;
    bool Intersects(const Bounds& other) const;
    // The box around this one after it was moved, turned and scaled.
    Bounds Transformed(const Matrix& matrix) const;
    // Where a ray that starts outside enters, in lengths of its direction.
    std::optional<float> Entry(const Ray& ray) const;
};

}
