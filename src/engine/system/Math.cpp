/*
 * Geometry, angle and colour helpers that settle their edge cases here: divisions by zero, vectors
 * without direction and angles at the wrap. Most build on a few others: the angle functions on
 * Repeat, the vector functions on Normalized, and that on SamePosition, whose tolerance also
 * decides when two colours are equal.
 */
#include "engine/system/Math.h"

namespace Engine {

static constexpr float tinySquare = 9.99999944e-11f;

float InverseLerp(float from, float to, float value) { return from == to ? 0 : Clamp01((value - from) / (to - from)); }

float Repeat(float value, float length) {
    // -90 in 360 gives floor -1 and so 270. A tiny negative value can round up to the length
    // itself, and a zero length gives NaN; both fail the test below and give 0.
    float rest = value - std::floor(value / length) * length;
    return rest >= 0 && rest < length ? rest : 0;
}

float DeltaAngle(float from, float to) {
    float delta = Repeat(to - from, 360);
    // From 10 to 350 the rest is 340, so the turn is -20. Exactly half a turn stays +180.
    return delta > 180 ? delta - 360 : delta;
}

float LerpAngle(float from, float to, float t) { return from + DeltaAngle(from, to) * Clamp01(t); }

float MoveTowards(float from, float to, float maxStep) {
    // The last step returns the target itself, so it is neither overshot nor missed by rounding.
    return std::abs(to - from) <= maxStep ? to : from + Sign(to - from) * maxStep;
}

Vector3 MoveTowards(Vector3 from, Vector3 to, float maxStep) {
    return glm::distance(from, to) <= maxStep ? to : from + Normalized(to - from) * maxStep;
}

Vector3 Normalized(Vector3 vector) { return SamePosition(vector, {}) ? Vector3() : glm::normalize(vector); }

Vector3 ClampMagnitude(Vector3 vector, float maxLength) {
    return glm::length(vector) > maxLength ? Normalized(vector) * maxLength : vector;
}

bool SamePosition(Vector3 a, Vector3 b) { return glm::dot(a - b, a - b) < tinySquare; }

Quaternion FromEuler(Vector3 angles) {
    angles = glm::radians(angles);
    // The rightmost factor acts first: roll, then pitch, then yaw. ToEuler undoes just this order.
    return glm::angleAxis(angles.y, AxisUp) * glm::angleAxis(angles.x, AxisRight) *
           glm::angleAxis(angles.z, AxisForward);
}

Vector3 ToEuler(Quaternion rotation) {
    glm::dmat3 m = glm::mat3_cast(glm::normalize(glm::dquat(rotation)));
    // The third column is where +z ends up; this is its length in the ground plane, near 0 when
    // looking straight up or down. Yaw must then be read from the first column.
    double level = std::hypot(m[2].x, m[2].z);
    // Looking straight up or down, yaw and roll are one turn: it counts as yaw.
    bool vertical = level < 1e-5;
    Vector3 angles = glm::degrees(glm::dvec3(std::atan2(-m[2].y, level),
                                             vertical ? std::atan2(-m[0].z, m[0].x) : std::atan2(m[2].x, m[2].z),
                                             vertical ? 0 : std::atan2(m[0].y, m[1].y)));
    // Without the snap to 0, a rounding error of -0.00001 would come out as nearly 360.
    for (int i = 0; i < 3; ++i) angles[i] = std::abs(angles[i]) < 1e-4f ? 0 : Repeat(angles[i], 360);
    return angles;
}

Quaternion LookRotation(Vector3 forward, Vector3 up) {
    forward = Normalized(forward);
    if (forward == Vector3()) return {};
    Vector3 right = Normalized(glm::cross(up, forward));
    // Up runs along forward, so any axis clearly off forward will do: x when forward leans little
    // toward it, else z.
    if (right == Vector3()) right = std::abs(forward.x) < 0.5f ? AxisRight : AxisForward;
    up = glm::normalize(glm::cross(forward, right));
    return glm::quat_cast(glm::mat3(glm::cross(up, forward), up, forward));
}

Quaternion Slerp(Quaternion from, Quaternion to, float t) { return glm::slerp(from, to, Clamp01(t)); }

std::optional<Color> Color::FromText(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return {};
    uint32_t bits = 0;
    // The number must reach the end of the text, which rejects any character that is no hex digit.
    if (std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16).ptr != text.data() + text.size())
        return {};
    // Without alpha the colour is opaque: #ff8000 becomes ff8000ff.
    if (text.size() == 7) bits = bits << 8 | 0xFF;
    return Color(Vector4(bits >> 24, bits >> 16 & 0xFF, bits >> 8 & 0xFF, bits & 0xFF) / 255.f);
}

std::string Color::ToText() const {
    // RoundTo clamps, so a part of 1.5 gives ff and a negative one 00, and the text always fits.
    auto byte = [](float part) { return unsigned(RoundTo<uint8_t>(part * 255)); };
    char text[10];
    std::snprintf(text, sizeof text, "#%02x%02x%02x%02x", byte(r), byte(g), byte(b), byte(a));
    return text;
}

bool Color::operator==(const Color& other) const {
    Vector4 difference = Parts() - other.Parts();
    return glm::dot(difference, difference) < tinySquare;
}

float Ray::DistanceToPlane(Vector3 normal, Vector3 point) const {
    float approach = glm::dot(direction, normal);
    return std::abs(approach) < 1e-6f ? 0 : glm::dot(point - origin, normal) / approach;
}

bool Bounds::Contains(Vector3 point) const { return Intersects({point, {}}); }

bool Bounds::Intersects(const Bounds& other) const {
    return glm::all(glm::lessThanEqual(Min(), other.Max())) && glm::all(glm::lessThanEqual(other.Min(), Max()));
}

Bounds Bounds::Transformed(const Matrix& matrix) const {
    Vector3 around;
    // Each column is one box axis after the transform; the absolute parts add up to the full size.
    // A cube of side 2 turned 45 degrees about y becomes about 2.83 wide.
    for (int axis = 0; axis < 3; ++axis) around += glm::abs(Vector3(matrix[axis]) * size[axis]);
    return {matrix * Vector4(center, 1), around};
}

std::optional<float> Bounds::Entry(const Ray& ray) const {
    float enter = -INFINITY, leave = INFINITY;
    for (int axis = 0; axis < 3; ++axis) {
        float offset = center[axis] - ray.origin[axis], half = std::abs(size[axis]) / 2, step = ray.direction[axis];
        // A ray along these faces never crosses them: it misses if it starts outside them, else
        // this axis sets no limit.
        if (step == 0) {
            if (std::abs(offset) > half) return {};
            continue;
        }
        enter = std::max(enter, (offset - Sign(step) * half) / step);
        leave = std::min(leave, (offset + Sign(step) * half) / step);
    }
    // The ray is inside between the last entry and the first exit. A box from 4 to 6 ahead gives
    // 4; a start inside makes enter negative and gives none.
    return enter >= 0 && enter <= leave ? std::optional(enter) : std::nullopt;
}

}
