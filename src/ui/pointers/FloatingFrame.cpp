/*
 * Works out a rectangle for each of the two neighbouring targets, blends them by the mix, and fits
 * the frame and its sparks to the result. Widgets give their own size; things of the world are
 * measured by projecting the eight corners of a box and taking the bounds. A target with neither
 * is a single point, so only the padding gives it a size.
 */
#include "ui/pointers/FloatingFrame.h"

#include "core/ISizeDefine.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/ui/Frame.h"

FIELDS(FloatingFrame, Padding, sizeTransform, arrowRotation, hand, part)

// On each side.
static constexpr float SparkDistance = 20;

void FloatingFrame::SetMode(bool arrowOn, bool handOn) {
    if (arrowRotation) arrowRotation->GetObject().SetActive(arrowOn);
    if (hand) hand->GetObject().SetActive(handOn);
}

void FloatingFrame::SetRotation(float angle) {
    if (!arrowRotation) return;
    float radians = glm::radians(angle);
    // The anchor runs on an ellipse that touches the middle of each edge and stays clear of the
    // corners: 45 degrees gives about (0.15, 0.85).
    arrowRotation->SetAnchors(Anchors::At(0.5f + 0.5f * Vector2(-std::sin(radians), std::cos(radians))));
    arrowRotation->GetObject().SetLocalEuler({0, 0, angle});
}

void FloatingFrame::OnUpdate(const TargetElement& left, const TargetElement& right, float mix) {
    Rect from = GetSizeAndPos(left), to = left.Target == right.Target ? from : GetSizeAndPos(right);
    Vector2 lower(Padding.x, Padding.y), upper(Padding.z, Padding.w);
    Vector2 size = Ease(left.Tweener, from.Size(), to.Size(), mix) + lower + upper;
    // Uneven padding also shifts the middle: 10 on the left and 30 on the right widen the frame by
    // 40 and move it 10 to the right.
    GetObject().SetLocalPosition({Ease(left.Tweener, from.Center(), to.Center(), mix) + (upper - lower) / 2.f, 0});
    if (sizeTransform) sizeTransform->SetSize(size);
    if (part) part->SetShapeScale({size + 2 * SparkDistance, 0});
}

Rect FloatingFrame::GetSizeAndPos(const TargetElement& entry) const {
    SceneObject& target = *entry.Target;
    Vector2 half{};
    if (entry.Space == CoordSpace::UISpace) {
        half = Frame::Of(target).Size() / 2.f;
    } else if (auto* box = target.GetComponent<BoxCollider>()) {
        // Here and for sized things the entry's offset is not used; it moves only widgets and bare
        // points.
        return GetScreenBounds(ListBounds(box->center, box->size / 2.f, target.LocalToWorld()));
    } else if (auto* sized = target.GetComponent<ISizeDefine>()) {
        Vector3 extents = sized->Size() / 2.f;
        // The position counts as the foot of the box, so its middle is raised by half the height.
        return GetScreenBounds(ListBounds(target.Position() + AxisUp * extents.y, extents));
    }
    Vector2 center = entry.GetPosition(CanvasFrame());
    return Rect::Between(center - half, center + half);
}

FloatingFrame::Corners FloatingFrame::ListBounds(Vector3 center, Vector3 extents, const Matrix& toWorld) {
    Corners corners;
    for (size_t i = 0; i < corners.size(); ++i) {
        // Bit 0 picks the side in x, bit 1 in z and bit 2 in y, so corner 5 is (1, 1, -1).
        Vector3 side(i & 1 ? 1 : -1, i & 4 ? 1 : -1, i & 2 ? 1 : -1);
        corners[i] = toWorld * Vector4(center + extents * side, 1);
    }
    return corners;
}

Rect FloatingFrame::GetScreenBounds(const Corners& points) const {
    // The bounds start inside out, so the first point sets both.
    Vector2 min(INFINITY), max(-INFINITY);
    for (Vector3 point : points) {
        Vector2 seen = WorldToGUIPoint(point);
        min = glm::min(min, seen);
        max = glm::max(max, seen);
    }
    return Rect::Between(min, max);
}

Vector2 FloatingFrame::WorldToGUIPoint(Vector3 point) const {
    return GetPosition(point, {}, CanvasFrame(), CoordSpace::WorldSpace);
}
