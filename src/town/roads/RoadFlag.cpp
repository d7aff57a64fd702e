#include "town/roads/RoadFlag.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/Bubbles.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Input.h"
#include "town/roads/RoadBase.h"
#include "world/map/LayersManager.h"
#include "world/map/Map.h"

FIELDS(RoadFlag, road, defaultPosition)

static constexpr float Height = 0.6f;

void RoadFlag::OnEnable() { heard.To<&Self::Drag>(GameCamera::OnScrollBegin); }
void RoadFlag::OnDisable() { heard.Stop(); }

// As large to the finger at every zoom as the bubbles.
void RoadFlag::OnLateFrame() { GetObject().SetLocalScale(Vector3(Bubbles::GetBubblesScale())); }

// Also before the handle has woken.
RoadBase& RoadFlag::Road() {
    if (!road) road = GetObject().GetComponentAbove<RoadBase>();
    return *road;
}

void RoadFlag::MoveToCenter() {
    if (const RoadPoint* point = Road().CurrentPoint().get())
        GetObject().SetPosition(point->PointToWorld3D() + AxisUp * Height);
}

void RoadFlag::MoveToDefault() {
    MoveToCenter();
    GetObject().SetPosition(GetObject().Position() + defaultPosition);
}

bool RoadFlag::IsUnderPointer() const {
    constexpr float reach = 500;
    std::vector<RayHit> hits;
    BoxCollider::RayCast(Map::PointerRay(), reach, LayersManager::clicker, hits);
    return std::ranges::any_of(hits, [this](const RayHit& hit) { return &hit.collider->GetObject() == &GetObject(); });
}

void RoadFlag::Drag() {
    if (!Road().IsEditMode()) return;
    isPulled |= IsUnderPointer();
    if (!isPulled) return;
    GameCamera::Block(this, GameCamera::Restrictions::Move);
    lastMousePosition = GameCamera::PointMouse();
    // With a street's second point, the handle that is pulled may go: the pull is the road's, and hears of its end.
    heardInPull.To<&Self::EndDrag>(GameCamera::OnScrollEnd);
    road->StartRoutine(DragRoutine());
}

void RoadFlag::EndDrag() {
    heardInPull.Stop();
    isPulled = false;
    lastMousePosition = {};
    GameCamera::Unblock(this);
}

Routine RoadFlag::DragRoutine() {
    while (Input::PointerHeld() && road->IsEditMode()) {
        co_await NextFrame();
        // A second finger has ended the drag.
        if (!isPulled) co_return;
        LayUpTo(GameCamera::PointMouse());
    }
    EndDrag();
}

// A quick finger passes several cells in a frame.
void RoadFlag::LayUpTo(Vector3 point) {
    Vector3 from = std::exchange(lastMousePosition, point);
    int steps = Clamp(CeilTo(glm::distance(from, point) / (road->CellWidth / 4)), 1, 200);
    for (int step = 1; step <= steps; ++step) road->TryCreatePoint(Lerp(from, point, float(step) / float(steps)));
}
