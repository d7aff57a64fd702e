/*
 * Each late frame projects the resting place onto the screen. If it is in view, the icon returns
 * to its resting pose; if not, it is put at the padded edge and turned toward its target. The base
 * pose is what it returns to, while lastShown is what this code itself last left on the object,
 * and SetRotation compares the two to tell a change from outside from its own.
 */
#include "ui_widgets/bubbles/BubbleBounded.h"

#include "camera/GroundGeometry.h"
#include "camera/bubbles/BubbleClearance.h"
#include "camera/bubbles/BubbleGroup.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"
#include "services/ads/UIBannerSpace.h"
#include "world/objects/MapObject.h"

FIELDS(BubbleBounded, RotationTarget, Padding, AngleOffset, OffscreenSize)

static constexpr float EaseSpeed = 10, FarDepth = 100;

void BubbleBounded::Init(Sprite* sprite, Callback<> tapAction) {
    onTap = std::move(tapAction);
    Set(sprite);
}

void BubbleBounded::OnWake() {
    // It hides at once.
    animations = nullptr;
    base = lastShown = CurrentPose();
}

BubbleBounded::Pose BubbleBounded::CurrentPose() const {
    return {GetObject().LocalPosition(), GetObject().LocalScale(),
            RotationTarget ? RotationTarget->LocalRotation() : Quaternion()};
}

void BubbleBounded::SetRotation(float degrees) {
    Base::SetRotation(degrees);
    if (Owner()) BubbleClearance::Release(*Owner());
    // Its group calls this also while it waits at the edge, and what it did to itself there is no resting pose.
    Pose now = CurrentPose();
    // Each part is judged alone. If the icon sits at the edge and only its scale was set from
    // outside, base.scale follows, but the edge position is not mistaken for the home.
    if (now.position != lastShown.position) base.position = now.position;
    if (now.scale != lastShown.scale) base.scale = now.scale;
    if (now.rotation != lastShown.rotation) base.rotation = now.rotation;
    lastShown = now;

    pointedAt = GetObject().GetComponentAbove<MapObject>();
    if (pointedAt) ownerOffset = AxisUp * (pointedAt->MapSize().y / 2);
}

void BubbleBounded::OnLateFrame() {
    Camera* camera = GroundGeometry::GetCamera();
    if (!camera) return;
    SceneObject* parent = GetObject().Parent();
    Vector3 home = parent ? parent->ToWorld(base.position) : base.position;
    Vector2 screen(Screen::Size()), point(camera->WorldToScreen(home));
    // Padding is turned from interface units into pixels. On a screen 1000 high, with a padding of
    // 32, a scale factor of 2 and a banner covering 100, y may run from 64 to 836.
    Vector2 low(Padding * Canvas::ScaleFactor()), high = screen - low - Vector2(0, UIBannerSpace::Covered());
    // The share of the remaining way covered in this frame: 0.2 at 0.02 seconds. The clamp keeps a
    // long frame from overshooting.
    float step = Clamp01(Clock::Delta() * EaseSpeed);

    if (point.x >= low.x && point.x < high.x && point.y >= low.y && point.y < high.y) {
        Rest(step);
    } else {
        // The distance from the screen's centre, in screens, so an edge lies at 0.5. A place at
        // twice the width and half the height gives 1.5 + 0 - 1, a farness of 0.5; in a corner it
        // is still 0.
        Vector2 screensAway = glm::abs(point / screen - 0.5f);
        WaitAtEdge(*camera, home, glm::clamp(point, low, high), Clamp01(screensAway.x + screensAway.y - 1), step);
    }
    lastShown = CurrentPose();
}

// The position is set outright; only the scale and the pointer ease.
void BubbleBounded::Rest(float step) {
    GetObject().SetLocalPosition(base.position);
    GetObject().SetLocalScale(Lerp(GetObject().LocalScale(), base.scale, step));
    TurnPointer(base.rotation, step);
}

void BubbleBounded::WaitAtEdge(const Camera& camera, Vector3 home, Vector2 edge, float farness, float step) {
    const SceneObject& eye = camera.GetObject();
    float depth = glm::dot(eye.Forward(), home - eye.Position());
    Ray ray = camera.ScreenToRay(edge);
    // Farness blends the distance along the ray: a depth of 20 stays 20 at farness 0 and becomes
    // 60 at 0.5.
    Vector3 place = ray.origin + ray.direction * Lerp(depth, FarDepth, farness);
    GetObject().SetPosition(place);

    Vector3 way = (pointedAt ? pointedAt->GetObject().Position() + ownerOffset : home) - place;
    // Measured in the camera's own plane: a target to the right gives 0, one straight below 90,
    // one straight above -90.
    float angle = glm::degrees(std::atan2(-glm::dot(way, eye.Up()), glm::dot(way, eye.Right())));
    TurnPointer(FromEuler({0, 0, AngleOffset + angle}), step);
    ScaleTowardOffscreenSize(farness);
}

void BubbleBounded::ScaleTowardOffscreenSize(float share) {
    SceneObject* parent = GetObject().Parent();
    Vector3 above = parent ? parent->WorldScale() : Vector3(1);
    // A parent flattened to zero on some axis would make the division below infinite, so the scale
    // stays as it is.
    if (above.x == 0 || above.y == 0 || above.z == 0) return;
    // Dividing by the parent's scale makes the size hold in the world: a size of 1 under a parent
    // scaled by 2 needs a local scale of 0.5.
    GetObject().SetLocalScale(Lerp(base.scale, OffscreenSize / above, share));
}

void BubbleBounded::TurnPointer(Quaternion target, float step) {
    if (RotationTarget) RotationTarget->SetLocalRotation(Slerp(RotationTarget->LocalRotation(), target, step));
}
