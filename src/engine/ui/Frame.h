#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Anchors.h"

namespace Engine {

class Camera;

// An object's rectangle, tied to its parent's by anchors. The pivot is the object's origin, so the object may as well
// be moved by its own position. Sizes are right at once, also on hidden objects and in templates.
//
// In data an axis is either stretched, and "margins" keep it from its anchors, or has a "size", and a margin keeps it
// from the edge that it is anchored to. "position" shifts it (y up). The pivot is that edge unless it is written.
// In a row or column a size of 0 leaves the choice to the content.
class Frame final : public Component {
    OBJECT(Frame, Component)
public:
    // An object that has no frame gets one that covers its parent.
    static Frame& Of(SceneObject& object);
    Frame* Parent() const;

    Anchors GetAnchors() const { return anchors; }
    Vector2 Pivot() const { return pivot.value_or(Vector2(0.5f)); }
    // Both keep the anchored position and the size delta, so the rectangle moves.
    void SetAnchors(Anchors value);
    void SetPivot(Vector2 value);

    // Of the pivot, from its place between the anchors.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 value);
    // What it is larger than the room between its anchors.
    Vector2 SizeDelta() const;
    void SetSizeDelta(Vector2 value);
    // Of the lower left and upper right corner, from their anchors.
    Vector2 OffsetMin() const { return AnchoredPosition() - SizeDelta() * Pivot(); }
    Vector2 OffsetMax() const { return OffsetMin() + SizeDelta(); }
    void SetOffsets(Vector2 min, Vector2 max);

    Vector2 Size() const { return rect.Size(); }
    void SetSize(Axis axis, float value);
    void SetSize(Vector2 value) { SetSizeDelta(value - AnchorSpan()); }
    // In the object's own space.
    const Rect& GetRect() const { return rect; }
    Event<> OnResized;

    // Lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> WorldCorners() const;
    std::optional<Vector2> RayToLocal(const Ray& ray) const;
    // Through the camera of its canvas. Nothing without one, or when its plane is not in view there.
    std::optional<Vector3> ScreenToWorld(Vector2 point) const;
    std::optional<Vector2> ScreenToLocal(Vector2 point) const;
    Vector2 LocalToScreen(Vector2 point) const;
    Rect ScreenRect() const;

    // For layouts: the size that data or code gave it (0 for none), and one that holds until they give another.
    float OwnSize(Axis axis) const { return anchors.Stretches(axis) ? 0 : std::max(size[axis], 0.f); }
    void SetLaidOutSize(Axis axis, float value);
    // Anchors it at the parent's upper left corner, with its own left or upper edge that far inside.
    void SetLaidOutInset(Axis axis, float inset);

    // For SceneObject, which tells of hidden objects too.
    static void FollowNewParent(SceneObject& object, Keep keep);

    void OnLoaded() override;
    void OnWake() override { Resolve(); }
    void OnEnable() override;
    void OnDisable() override;
    void OnChildrenChanged() override;
    void OnMemberAnimated() override;

private:
    static void ResolveTree(SceneObject& object);
    void ApplyAuthored();
    void Place(Vector2 anchoredPosition);
    Rect ParentRect() const;
    Vector2 AnchorSpan() const { return ParentRect().Size() * (anchors.max - anchors.min); }
    void Resolve();
    void AnnounceResize();
    Camera* FindCamera() const;

    Anchors anchors;
    std::optional<Vector2> pivot;
    Vector2 size, position;
    std::optional<Margins> margins = Margins();  // none once they are a part of size and position
    Vector2 anchorPoint;                         // in the parent's space; a copy needs it to tell where it was moved

    Vector2 appliedPosition;  // differs from position when a clip has written that
    std::array<std::optional<float>, 2> laidOutSize;
    Rect rect;
};

}
