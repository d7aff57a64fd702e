#include "camera/bubbles/BubbleClearance.h"

#include "camera/bubbles/BubbleGroup.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/BubbleObstacle.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Clock.h"

FIELDS(BubbleClearance)

void BubbleClearance::OnEnable() {
    group = GetComponent<BubbleGroup>();
    isNew = true;
}

void BubbleClearance::OnDisable() {
    if (std::exchange(shift, Vector2(0)) != Vector2(0)) GetObject().SetLocalPosition({});
}

void BubbleClearance::Release(const BubbleGroup& group) {
    if (auto* clearance = group.GetComponent<BubbleClearance>()) clearance->SetEnabled(false);
}

// What can't be touched may stay behind the display. Upright, from the group's place, in the group's own units.
static std::optional<Rect> TouchedPart(const BubbleGroup& group) {
    constexpr float none = std::numeric_limits<float>::max();
    Vector2 low(none), high(-none);
    for (const Bubble* bubble : group.GetBubbles()) {
        const auto* box = bubble ? bubble->GetComponent<BoxCollider>() : nullptr;
        if (!box) continue;
        const Vector2 scale(bubble->GetObject().LocalScale());
        const Vector2 centre = Vector2(bubble->GetObject().LocalPosition()) + Vector2(box->center) * scale;
        low = glm::min(low, centre - Vector2(box->size) * scale / 2.f);
        high = glm::max(high, centre + Vector2(box->size) * scale / 2.f);
    }
    return low.x < high.x ? std::optional(Rect::Between(low, high)) : std::nullopt;
}

Vector2 BubbleClearance::WantedShift(const Camera& camera, float pixelsPerUnit) const {
    const SceneObject& anchor = group->Owner()->GetObject();
    const std::optional<Rect> touched = TouchedPart(*group);
    if (!touched || !anchor.Parent()) return {};
    const Vector2 home(camera.WorldToScreen(anchor.Position()));
    const Vector2 foot(camera.WorldToScreen(anchor.Parent()->Position()));
    const float scale = Bubbles::GetBubblesScale() * pixelsPerUnit;
    const Rect bubble = Rect::Between(home + touched->Min() * scale, home + touched->Max() * scale);
    // Its tip stays on the thing, which is about as wide as it is high.
    const float height = glm::distance(home, foot);
    return BubbleObstacle::WayAround(bubble, {height / 2, height + bubble.height / 2});
}

void BubbleClearance::OnLateFrame() {
    const Camera* camera = Camera::Main();
    if (!camera || !camera->orthographic || !group || !group->Owner()) return;
    const float pixelsPerUnit = float(camera->PixelSize().y) / (2 * camera->orthographicSize);

    constexpr float easeSpeed = 15, least = 0.5f;
    const Vector2 wanted = WantedShift(*camera, pixelsPerUnit), former = shift;
    shift = isNew ? wanted : Lerp(shift, wanted, Clamp01(Clock::Delta() * easeSpeed));
    if (glm::distance(shift, wanted) < least) shift = wanted;
    isNew = false;
    if (shift == Vector2(0) && former == Vector2(0)) return;

    const SceneObject& eye = camera->GetObject();
    const Vector3 way = eye.Right() * shift.x + eye.Up() * shift.y;
    GetObject().SetPosition(group->Owner()->GetObject().Position() + way / pixelsPerUnit);
}
