#include "world/map/MapDragging.h"

#include "camera/GameCamera.h"
#include "core/Messages.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Log.h"
#include "world/map/IMapObjectDraggable.h"

FIELDS(MapDragging, alwaysShowDragConfirm, dragNotAllowedTag)

namespace {

// A release this soon was hardly meant as a decision.
constexpr double QuickReleaseSeconds = 0.25;
constexpr float RefusalSeconds = 1;
constexpr float BorderScrollArea = 0.1f, BorderScrollSpeed = 10;

// Where the finger carries an object. It glides from where it was grabbed to a place above the finger, so that the
// finger doesn't cover it: further for a small object, and further the smaller the camera shows it.
class Grip {
public:
    Grip(const IMapObject& object, const GameCamera& camera)
        : dragOffset(object.GetSceneObject().Position() - GameCamera::PointMouse()) {
        Vector3 size = object.GetSize(true);
        float lift = std::max(1.f, 2.5f - 0.25f * (size.y + 0.5f * size.x + 0.5f * size.z));
        endOffset = camera.ScrollMod() * Vector3(lift, 0, lift);
    }

    Vector3 Position(const GameCamera& camera) const {
        Vector3 resting = endOffset * (1 - ZoomKoef * (1 - camera.GetZoom()));
        return GameCamera::PointMouse() + Lerp(dragOffset, resting, float(Clock::Now() - since) / GlideSeconds);
    }

private:
    static constexpr float ZoomKoef = 0.85f, GlideSeconds = 0.15f;

    Vector3 dragOffset, endOffset;
    double since = Clock::Now();
};

}

void MapDragging::StartDrag(IMapObject* object) {
    if (TakeHold(object)) FollowFinger();
}

void MapDragging::StartDrag(IMapObject* object, Callback<> onConfirm, Callback<> onCancel) {
    if (!TakeHold(object)) return;
    onDragConfirm = std::move(onConfirm);
    onDragCancel = std::move(onCancel);
    FollowFinger();
}

bool MapDragging::TakeHold(IMapObject* object) {
    OnValidateDragObject(object);
    if (!object) {
        Log::Info("Invalid drag object", this);
        return false;
    }
    if (object != CurrentSelected()) {
        DeselectCurrentMapObject(true);
        if (CurrentSelected()) return false;
    }
    if (!IsDragging()) BeginDrag(*object);
    SelectMapObject(object);
    return true;
}

void MapDragging::BeginDrag(IMapObject& object) {
    dragStartTime = Clock::Now();
    lastAllowedPoint = positionOrigin = object.GetSceneObject().Position();
    flipOrigin = object.IsFlipped();
    SetMode(MapControlMode::Drag);
    if (auto* draggable = dynamic_cast<IMapObjectDraggable*>(&object)) draggable->OnDragStart();
}

void MapDragging::FollowFinger() {
    IMapObject& object = *DraggedObject();
    const Vector3 place = SnapToNavGrid(&object);
    // Rules that look at the stamps, such as safety zones, must see the object where it is now.
    ObjectPut(&object);
    SetDown(object, place);
    StartRoutine(dragRoutine, ObjectDragRoutine());
}

void MapDragging::SetDown(IMapObject& object, Vector3 place) {
    OnDragAimed(object, place);
    object.GetSceneObject().SetPosition(place);
    DragProcess();
}

Routine MapDragging::ObjectDragRoutine() {
    Ref<IMapObject> object = DraggedObject();
    if (object) OnDragStart(*object);

    Ref<GameCamera> camera = GameCamera::Instance();
    const bool wasHeld = Input::PointerHeld();
    if (object && camera) {
        Grip grip(*object, *camera);
        Vector3 pointed = SnapToNavGrid(object);
        while (object && camera && Input::PointerHeld()) {
            Vector3 snapped = SnapToNavGrid(grip.Position(*camera), object->GetSize(false), object->IsFlipped());
            if (!SamePosition(snapped, pointed)) {
                pointed = snapped;
                SetDown(*object, snapped);
            }
            camera->DoScreenBorderScroll(BorderScrollArea, BorderScrollSpeed);
            co_await NextFrame();
        }
    }
    Release(wasHeld && !Input::PointerWentUp());
}

// Land may be bought while it waits, or a neighbour may go.
void MapDragging::OnFrame() {
    CancelDragOfLostObject();
    IMapObject* waiting = dragRoutine.IsRunning() ? nullptr : DraggedObject();
    if (waiting && CheckFreeSpace(waiting, waiting->GetSceneObject().Position()) != allow) DragProcess();
}

void MapDragging::DragProcess() {
    IMapObject* object = DraggedObject();
    if (!object) return;
    NodeArea nodes = GetNodesInArea(GetBoundingBox(object));
    allow = CheckFreeSpace(*object, nodes);
    ObjectPut(object);
    if (allow) {
        Messages::Hide();
        lastAllowedPoint = object->GetSceneObject().Position();
    } else {
        Messages::Show(dragNotAllowedTag, RefusalSeconds);
    }
    OnDragCellProgress(*object, nodes, allow);
}

// Where a finger was lost, the player hasn't decided on the place.
void MapDragging::Release(bool isLost) {
    IMapObject* object = DraggedObject();
    if (!object) return;
    std::optional<double> started = std::exchange(dragStartTime, std::nullopt);
    bool showConfirm = alwaysShowDragConfirm || (started && Clock::Now() <= *started + QuickReleaseSeconds);
    OnDragEnd(*object, showConfirm);
    if (object != DraggedObject()) return;
    if (showConfirm || isLost) OnConfirmUIRequested(true);
    else DragAccept(false);
}

bool MapDragging::DragAccept(bool forced) {
    CancelDragOfLostObject();
    IMapObject* object = DraggedObject();
    if (!object) return true;

    SceneObject& view = object->GetSceneObject();
    if (Vector3 free; !allow && FindFreeSpace(object, view.Position(), free)) {
        allow = true;
        view.SetPosition(free);
    }
    OnDragConfirm(*object, allow);
    if (!allow) return SendBack(*object, forced);

    bool agreed = true;
    BeforeDragConfirm(*object, agreed);
    if (!agreed && !forced) return false;
    DragFinalize(true);
    return true;
}

bool MapDragging::SendBack(IMapObject& object, bool forced) {
    if (!MayCancel(forced, true)) {
        OnConfirmUIRequested(true);
        return false;
    }
    // It is turned back on its way, and then may not fit a place that was allowed while it was turned.
    Vector3 size = object.GetSize(false), point = SnapToNavGrid(lastAllowedPoint, size, flipOrigin);
    if (CheckFreeSpace(object, GetNodesInArea(GetBoundingBox(point, size, flipOrigin)))) positionOrigin = point;
    return DragCancel(forced);
}

bool MapDragging::DragCancel(bool forced) {
    if (!IsDragging()) return true;
    if (!MayCancel(forced, false)) return false;
    if (IMapObject* object = DraggedObject()) {
        // Applied to the map, the flip would restart the drag, and its release would accept it.
        object->SetFlipped(flipOrigin, false);
        object->GetSceneObject().SetPosition(positionOrigin);
    }
    DragFinalize(false);
    return true;
}

bool MapDragging::MayCancel(bool forced, bool failedToAccept) {
    bool agreed = true;
    BeforeDragCancel(agreed, failedToAccept);
    return agreed || forced;
}

// Taps and queued windows wait for the end of a drag, and no finger or button could end this one.
void MapDragging::CancelDragOfLostObject() {
    if (IsDragging() && IsSelectionLost()) DragFinalize(false);
}

void MapDragging::DragFinalize(bool isConfirmed) {
    if (!IsDragging()) return;
    dragRoutine.Stop();
    // Taken first: whoever is told of the end may start the next drag.
    Callback<> ended = isConfirmed ? onDragConfirm : onDragCancel;
    onDragConfirm = onDragCancel = nullptr;

    Messages::Hide();
    OnConfirmUIRequested(false);
    Ref<IMapObject> object = CurrentSelected();
    ObjectPut(object);
    if (auto* draggable = dynamic_cast<IMapObjectDraggable*>(object.Get())) draggable->OnDragEnd();
    SetMode(MapControlMode::Normal);
    if (!IsDragging()) DeselectCurrentMapObject(true);
    OnDragFinalize(object);
    ended();
}

void MapDragging::OnDestroy() {
    Base::OnDestroy();
    SetMode(MapControlMode::Normal);
}

void MapDragging::SetMode(MapControlMode mode) {
    if (std::exchange(currentMode, mode) != mode) OnModeChanged(mode);
}
