/*
 * Works out a frame's rectangle from its parent's and passes changes down the tree. The setters
 * change a field and call Resolve, which turns margins into size and position, moves the object
 * along with its anchor point and, if the rectangle has changed, resolves the frames below before
 * it tells widgets and listeners. The object's local position counts as the truth about where it
 * is, since other code may move it.
 */
#include "engine/ui/Frame.h"

#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

namespace Engine {

FIELDS(Frame, anchors, pivot, size, position, margins, anchorPoint)

Frame& Frame::Of(SceneObject& object) {
    if (Frame* frame = object.GetComponent<Frame>()) return *frame;
    auto* frame = new Frame;
    frame->anchors = Anchors::Stretch();
    object.Attach(*frame);
    frame->Resolve();
    return *frame;
}

// Plain objects between two frames get one too, so that they pass sizes on.
Frame* Frame::Parent() const {
    SceneObject* parent = GetObject().Parent();
    return parent && !parent->IsDestroyed() && parent->GetComponentAbove<Frame>() ? &Of(*parent) : nullptr;
}

Rect Frame::ParentRect() const {
    Frame* parent = Parent();
    return parent ? parent->rect : Rect();
}

void Frame::SetAnchors(Anchors value) {
    // Margins are converted with the anchors and pivot they were written for, so this comes before
    // the change.
    ApplyAuthored();
    anchors = value;
    Resolve();
}

void Frame::SetPivot(Vector2 value) {
    ApplyAuthored();
    pivot = value;
    Resolve();
}

Vector2 Frame::AnchoredPosition() const {
    Vector2 local = GetObject().LocalPosition();
    // While nobody has moved the object, the stored value is returned, so that repeated adding and
    // subtracting of the anchor point gathers no rounding errors.
    return local == anchorPoint + position ? position : local - anchorPoint;
}

void Frame::SetAnchoredPosition(Vector2 value) {
    if (margins) Resolve();
    Place(value);
}

void Frame::Place(Vector2 anchoredPosition) {
    appliedPosition = position = anchoredPosition;
    GetObject().SetLocalPosition({anchorPoint + position, GetObject().LocalPosition().z});
}

Vector2 Frame::SizeDelta() const { return laidOutSize[AxisX] || laidOutSize[AxisY] ? Size() - AnchorSpan() : size; }

void Frame::SetSizeDelta(Vector2 value) {
    ApplyAuthored();
    size = value;
    laidOutSize = {};
    Resolve();
}

void Frame::SetOffsets(Vector2 min, Vector2 max) {
    SetAnchoredPosition(min + (max - min) * Pivot());
    SetSizeDelta(max - min);
}

void Frame::SetSize(Axis axis, float value) {
    ApplyAuthored();
    // Stretched across 300, a width of 250 is stored as -50.
    size[axis] = value - AnchorSpan()[axis];
    laidOutSize[axis].reset();
    Resolve();
}

void Frame::SetLaidOutSize(Axis axis, float value) {
    // Without a change nothing is resolved, so a layout that repeats its result causes no further
    // work.
    if (std::exchange(laidOutSize[axis], value) != value) Resolve();
}

void Frame::SetLaidOutInset(Axis axis, float inset) {
    float corner = axis == AxisX ? 0 : 1;
    if (anchors.min[axis] != corner || anchors.max[axis] != corner) {
        // A stretched size is a difference from the anchors' span, and would be meaningless once
        // they meet.
        if (anchors.Stretches(axis)) size[axis] = 0;
        anchors.min[axis] = anchors.max[axis] = corner;
        Resolve();
    }
    Vector2 placed = AnchoredPosition();
    // With a width of 50 and a centered pivot, rect begins at -25, so an inset of 10 places the
    // pivot at 35. For y the upper edge counts, downward.
    placed[axis] = axis == AxisX ? inset - rect.Min().x : -inset - rect.Max().y;
    SetAnchoredPosition(placed);
}

void Frame::ApplyAuthored() {
    if (!margins) return;
    Margins kept = *std::exchange(margins, {});
    Vector2 edge(0.5f);
    for (Axis axis : BothAxes)
        if (float anchor = anchors.min[axis]; !anchors.Stretches(axis) && (anchor == 0 || anchor == 1))
            edge[axis] = anchor;
    pivot = pivot.value_or(edge);

    for (Axis axis : BothAxes) {
        float lower = kept.Lower()[axis], upper = kept.Upper()[axis];
        // Margins of 10 and 30 on a stretched axis give a size of -40 and, with the pivot in the
        // middle, a shift of -10.
        if (anchors.Stretches(axis)) size[axis] = -(lower + upper);
        position[axis] += Lerp(lower, -upper, anchors.Stretches(axis) ? Pivot()[axis] : edge[axis]);
    }
    Place(position + Vector2(GetObject().LocalPosition()));
}

void Frame::Resolve() {
    ApplyAuthored();
    Rect parent = ParentRect();
    // Read before anchorPoint changes, because it is the distance from the old one.
    Vector2 anchored = AnchoredPosition(), span = anchors.max - anchors.min;
    anchorPoint = parent.Min() + parent.Size() * (anchors.min + span * Pivot());
    Place(anchored);

    Vector2 extent = parent.Size() * span + size;
    for (Axis axis : BothAxes) extent[axis] = laidOutSize[axis].value_or(extent[axis]);
    Vector2 corner = -extent * Pivot();
    // Replaced before the children resolve, since they read it as their parent's. An equal result
    // ends the descent here.
    Rect former = std::exchange(rect, {corner.x, corner.y, extent.x, extent.y});
    if (former == rect) return;
    // By index: who hears of a new size may change the tree.
    for (size_t i = 0; i < GetObject().Children().size(); ++i) ResolveTree(*GetObject().Children()[i]);
    AnnounceResize();
}

void Frame::ResolveTree(SceneObject& object) {
    if (Frame* frame = object.GetComponent<Frame>()) return frame->Resolve();
    for (size_t i = 0; i < object.Children().size(); ++i) ResolveTree(*object.Children()[i]);
}

void Frame::AnnounceResize() {
    Layout::Mark(GetObject());
    for (size_t i = 0; i < GetObject().Components().size(); ++i)
        if (auto* widget = dynamic_cast<Widget*>(GetObject().Components()[i])) widget->OnResized();
    Guarded(this, OnResized);
}

void Frame::FollowNewParent(SceneObject& object, Keep keep) {
    Vector3 local = object.LocalPosition();
    ResolveTree(object);
    // Resolving has moved the object along with its new anchor point, so its local position is put
    // back.
    if (keep == Keep::World) object.SetLocalPosition(local);
}

void Frame::OnLoaded() { Resolve(); }

void Frame::OnEnable() { Layout::Mark(GetObject()); }

void Frame::OnDisable() {
    if (SceneObject* parent = GetObject().Parent()) Layout::MarkGroup(*parent);
}

void Frame::OnChildrenChanged() {
    Layout::MarkGroup(GetObject());
    Canvas::MarkTreeChanged(GetObject());
}

void Frame::OnMemberAnimated() {
    // A clip writes position without moving the object. Resolve alone would take the place from
    // the object and lose what the clip wrote.
    if (position != appliedPosition) SetAnchoredPosition(position);
    Resolve();
    Layout::Mark(GetObject());
}

std::array<Vector3, 4> Frame::WorldCorners() const {
    auto corner = [&](Vector2 part) { return GetObject().ToWorld({rect.Min() + rect.Size() * part, 0}); };
    return {corner({0, 0}), corner({0, 1}), corner({1, 1}), corner({1, 0})};
}

Camera* Frame::FindCamera() const {
    Canvas* canvas = GetObject().GetComponentAbove<Canvas>();
    return canvas ? canvas->GetCamera() : nullptr;
}

std::optional<Vector2> Frame::RayToLocal(const Ray& ray) const {
    const Matrix& toWorld = GetObject().LocalToWorld();
    glm::mat3 axes{Vector3(toWorld[0]), Vector3(toWorld[1]), ray.direction};
    // Near zero the ray runs along the plane, or the object is scaled flat, and there is no single
    // point to find.
    if (std::abs(glm::determinant(axes)) < 1e-12f) return {};
    return Vector2(glm::inverse(axes) * (ray.origin - Vector3(toWorld[3])));
}

std::optional<Vector2> Frame::ScreenToLocal(Vector2 point) const {
    Camera* camera = FindCamera();
    return camera ? RayToLocal(camera->ScreenToRay(point)) : std::nullopt;
}

std::optional<Vector3> Frame::ScreenToWorld(Vector2 point) const {
    auto local = ScreenToLocal(point);
    return local ? std::optional(GetObject().ToWorld({*local, 0})) : std::nullopt;
}

Vector2 Frame::LocalToScreen(Vector2 point) const {
    Camera* camera = FindCamera();
    Vector3 world = GetObject().ToWorld({point, 0});
    // Without a camera, world x and y are returned as they are.
    return camera ? camera->WorldToScreen(world) : world;
}

Rect Frame::ScreenRect() const {
    Vector2 min(INFINITY), max(-INFINITY);
    // Takes the bounds of the four corners, so for a rotated frame the result is larger than the
    // frame itself.
    for (Vector2 part : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
        Vector2 corner = LocalToScreen(rect.Min() + rect.Size() * part);
        min = glm::min(min, corner);
        max = glm::max(max, corner);
    }
    return Rect::Between(min, max);
}

}
