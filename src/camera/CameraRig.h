#pragma once

#include "camera/GroundGeometry.h"
#include "camera/InputRestrictions.h"
#include "engine/scene/Component.h"

namespace Engine {
class BoxCollider;
}

// The lowest layer of GameCamera: it keeps the scroll point, the place on the ground that is looked at, inside the
// map's borders, and stands over it.
class CameraRig : public Component, public GroundGeometry, public InputRestrictions {
    OBJECT(CameraRig, Component)
public:
    Vector3 ScrollOffset() const { return scrollOffset; }
    void ScrollTo(Vector3 position) { scrollOffset = position; }
    void ScrollBy(Vector3 shift) { scrollOffset += shift; }
    // A shift v in the plane of the view is v + v.y * ScrollMod() on the ground.
    Vector3 ScrollMod() const { return scrollMod; }
    // Each frame while something is dragged: scrolls when the finger is within that share of the screen from an edge.
    void DoScreenBorderScroll(float area, float speed);

    // Jolts of that many units.
    void ShakeUniform(float force, float duration);
    // A slight sway; the force is how fast.
    void ShakePerlin(float force, float duration);
    void ShakeStop();

protected:
    void OnWake() override;
    void Place(float zoom);
    // The nearest scroll point that the borders allow. The zoom tells how wide their margin is.
    Vector3 WithinBorders(Vector3 point, float zoom) const;
    // After the camera's object was moved directly.
    void ScrollToOwnPosition() { scrollOffset = GetObject().Position() - cameraOffset - shakeOffset; }
    // Adds to, and takes from, what the camera blocks under its own key.
    void BlockOwn(Restrictions flags) { Block(this, GetRestrictions(this) | flags); }
    void UnblockOwn(Restrictions flags) { Block(this, GetRestrictions(this) & ~flags); }

    Vector3 scrollOffset, cameraOffset, shakeOffset;
    // Hosts what must go on when a flight stops all routines of the camera itself.
    Ref<Component> routines;

private:
    Routine Jolt(float force, float duration);
    Routine Sway(float force, float duration);

    Ref<SceneObject> audioListener;
    Ref<BoxCollider> mapBorders;
    Vector2 borderMod{-15, -15};  // the margin at zoom 0 and at zoom 1; a negative one lies outside the box
    float scrollSpeed = 5;        // at the screen's edges
    Vector3 startingPosition;

    Vector3 scrollMod;
    RoutineHandle shakeRoutine;
};
