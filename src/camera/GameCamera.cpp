/*
 * Moves the camera by itself, to a point or along with targets, and gives control back afterwards.
 * Fly is the common way in: it interrupts what is running, blocks the player's moves and starts a
 * routine that sets the object's position directly. While show is true OnLateFrame doesn't call
 * Place, so scrollOffset falls behind and must be worked out again before the flag is cleared.
 * HandBack then lifts the block and restarts the watching of touches, which Interrupt has stopped.
 */
#include "camera/GameCamera.h"

#include "core/ISizeDefine.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"

FIELDS(GameCamera, showCameraOffset, showApproachCurve, showDuration)

namespace {

// A flight takes longer by that much for each unit beyond the near ones.
constexpr float NearDistance = 10, SecondsPerUnit = 0.25f;
// How near the camera must come to have arrived.
constexpr float ShowTolerance = 0.02236f, FollowTolerance = 0.5f;

float HeightOf(const SceneObject& object) {
    if (auto* sized = object.GetComponent<ISizeDefine>()) return sized->Size().y;
    auto* box = object.GetComponent<BoxCollider>();
    return box ? box->size.y : 0;
}

// Of those that have a size.
float MeanHeightOf(const GameCamera::Targets& objects) {
    float sum = 0, count = 0;
    for (const SceneObject* object : objects) {
        auto* sized = object ? object->GetComponent<ISizeDefine>() : nullptr;
        if (!sized) continue;
        sum += sized->Size().y;
        ++count;
    }
    return count > 0 ? sum / count : 0;
}

// Null when the sized thing is neither a component nor a getter; Show then does nothing.
SceneObject* ObjectOf(ISizeDefine& sized) {
    if (auto* component = dynamic_cast<Component*>(&sized)) return &component->GetObject();
    auto* getter = dynamic_cast<IObjectGetter*>(&sized);
    return getter ? getter->GetGameObject() : nullptr;
}

}

void GameCamera::OnWake() {
    instance = this;
    Base::OnWake();
}

void GameCamera::OnEnable() {
    instance = this;
    // Hiding the object has ended the flight and the zoom that it may have been in.
    Unblock(this);
    // Left true without a routine, it would keep OnLateFrame from ever placing the camera.
    show = false;
    Base::OnEnable();
}

void GameCamera::OnLateFrame() {
    if (!show) Place(GetZoom());
}

Vector3 GameCamera::ShowCameraOffset() const {
    if (!useCameraOffset) return {};
    // Unclamped, because the opening zoom lies beyond the levels. Offsets of 2 and 6 at zoom 0.5
    // give 4, halved to 2 along x and z.
    return Vector3(0.5f, 0, 0.5f) * LerpUnclamped(showCameraOffset.x, showCameraOffset.y, GetZoom());
}

void GameCamera::Show(Vector3 point, float duration, bool useOffset) {
    Fly(ShowRoutine(PointFlattenHeight(point), duration), {}, useOffset);
}

void GameCamera::Show(SceneObject* target, float height, float duration, bool useOffset) {
    if (!target) return;
    Vector3 point = PointFlattenHeight(target->Position()) + PointHeightOffset(height * 0.5f);
    Fly(ShowRoutine(point, duration), {target}, useOffset);
}

void GameCamera::Show(ISizeDefine* target, float duration, bool useOffset) {
    // Fly checks this too, but here it also spares a restricted call the error about a null
    // target.
    if (ShowDisabled()) return;
    if (!target) return Log::Error("Null target!", this);
    Show(ObjectOf(*target), target->Size().y, duration, useOffset);
}

void GameCamera::ShowBeside(Vector3 point, Vector2 covered) {
    const Vector2 middle = Vector2(Screen::Size()) / 2.f;
    // If 200 of 1000 pixels are covered from the left, the free part runs from 200 to 1000 and its
    // middle is 600, which is 500 + 200 / 2. The shift is the ground between there and the middle
    // of the screen.
    const Vector3 shift = PointScreen2World(middle + covered / 2.f) - PointCamera();
    // The shift was measured at the present zoom, so it is scaled to the one being reached.
    Show(point - shift / MagnificationAt(ZoomTarget()));
}

void GameCamera::Follow(SceneObject* target, bool useOffset) {
    Fly(FollowRoutine({target}, PointHeightOffset(target ? HeightOf(*target) * 0.5f : 0)), {target}, useOffset);
}

void GameCamera::Follow(Targets targets, bool useOffset) {
    Fly(FollowRoutine(targets, PointHeightOffset(MeanHeightOf(targets) * 0.5f)), targets, useOffset);
}

void GameCamera::StopFollow() {
    // A flight to a bare point has no targets and goes on.
    if (showTargets.empty()) return;
    // Blending fully with itself leaves the camera where it is, but works out the scroll point and
    // the offset from there.
    SyncCamera(*GetCamera(), 1, false);
    Interrupt();
    // Before the event, since a subscriber may start a flight, whose block this would lift.
    HandBack();
    OnStopFollow();
}

void GameCamera::ShowInstant(Vector3 point, bool useOffset) {
    Interrupt();
    // Set before PositionOver, which reads it through ShowCameraOffset.
    useCameraOffset = useOffset;
    GetObject().SetPosition(PositionOver(point));
    ScrollTo(point);
    HandBack();
}

void GameCamera::SyncCamera(const Camera& other, float weight, bool finaliseZoom) {
    showTargets.clear();
    Vector3 position = Lerp(GetObject().Position(), other.GetObject().Position(), weight);
    GetObject().SetPosition(position);
    scrollOffset = PointRaycast(position) - shakeOffset;
    // Keeps the rule that the scroll point, this offset and the shake add up to the position, so
    // the next Place doesn't make the picture jump.
    cameraOffset = position - scrollOffset - shakeOffset;
    // A size says nothing of a perspective camera's zoom.
    if (GetCamera()->orthographic) SetZoom(Lerp(GetZoom(), ZoomOfExtent(other.orthographicSize), weight));
    if (finaliseZoom) Zoom(GetZoom());
}

// An orthographic camera keeps its offset and gets a new scroll point; a perspective one takes its
// zoom and offset from its distance to the ground along the view.
void GameCamera::MoveTo(Vector3 position, bool finaliseZoom) {
    showTargets.clear();
    GetObject().SetPosition(position);
    if (GetCamera()->orthographic) {
        // Its distance changes nothing in the picture, so the zoom stays.
        AdoptZoom(GetZoom());
        scrollOffset = PointRaycast(position - cameraOffset - shakeOffset);
    } else {
        float distance = GetCamera()->ViewportToRay({0.5f, 0.5f}).DistanceToPlane(AxisUp, {}) + 1;
        AdoptZoom(ZoomOfExtent(-distance));
        cameraOffset = GetObject().Forward() * -distance;
        ScrollToOwnPosition();
    }
    OnZoom(GetZoom());
    if (finaliseZoom) Zoom(GetZoom());
}

// Ends the flight, the gesture and whatever is left of one. The opening zoom begins farther out than any level, and
// must not stay there.
void GameCamera::Interrupt() {
    const bool wasOpening = IsOpening();
    const float openingTarget = ZoomTarget();
    showTargets.clear();
    Unblock(this);
    // Shakes go on, as they run on another component. The watcher of touches ends as well, so
    // whoever interrupts must see to it that HandBack follows.
    StopAllRoutines();
    show = false;
    if (wasOpening) Zoom(openingTarget);
}

void GameCamera::Fly(Routine routine, Targets targets, bool useOffset) {
    if (ShowDisabled()) return;
    bool wasShowing = show;
    Interrupt();
    if (wasShowing) {
        // The flight has moved only the object, so a subscriber would otherwise read the scroll
        // point from before it.
        ScrollToOwnPosition();
        Guarded(this, [] { OnCameraReach.CallAndClear(); });
        // A subscriber may have begun a flight of its own.
        Interrupt();
    }
    // The state is set after the last Interrupt, which clears the targets, the flag and the block.
    showTargets = std::move(targets);
    useCameraOffset = useOffset;
    show = true;
    BlockOwn(Restrictions::Move);
    StartRoutine(std::move(routine));
}

void GameCamera::HandBack() {
    UnblockOwn(Restrictions::Move);
    WatchTouches();
}

float GameCamera::DurationTo(Vector3 position) const {
    float distance = glm::distance(position, GetObject().Position());
    // With the default of 0.85, a way of 18 units takes 0.85 + 8 * 0.25 = 2.85 seconds.
    return showDuration + std::max(distance - NearDistance, 0.f) * SecondsPerUnit;
}

void GameCamera::Approach(Vector3 position, float progress) {
    // The weight is a share of what remains, not of the whole way: at 0.5 with 10 units to go,
    // this frame covers 5. Without a curve a progress of 1 lands on the goal.
    float weight = showApproachCurve.IsEmpty() ? progress : showApproachCurve.Evaluate(Clamp01(progress));
    GetObject().SetPosition(Lerp(GetObject().Position(), position, weight) + shakeOffset);
}

Routine GameCamera::ShowRoutine(Vector3 point, float duration) {
    co_await NextFrame();
    if (duration <= 0) duration = ShowDuration(point);
    for (float progress = 0; progress < 1;) {
        co_await EndOfFrame();
        progress += Clock::Delta() / duration;
        // Worked out anew each frame, because the zoom may change meanwhile and with it the offset
        // and the margin.
        Vector3 goal = PositionOver(point);
        Approach(goal, progress);
        if (glm::distance(GetObject().Position(), goal + shakeOffset) < ShowTolerance) break;
    }
    ScrollToOwnPosition();
    show = false;
    HandBack();
    // Last, when the camera is at rest and unblocked: a subscriber may start the next flight, and
    // nothing after it may disturb that.
    OnCameraReach.CallAndClear();
}

Routine GameCamera::FollowRoutine(Targets targets, Vector3 heightOffset) {
    co_await NextFrame();
    float duration = DurationTo(PositionOver(PointCenter(targets).value_or(Vector3()) + heightOffset));
    float progress = 0;
    bool reached = false;
    std::optional<Vector3> centre;
    while (true) {
        co_await EndOfFrame();
        centre = PointCenter(targets);
        // Ends when no centre is left, or when the player touches an unrestricted map after the
        // arrival. A touch before that doesn't count.
        if (!centre || (reached && Input::PointerHeld() && !IsRestricted(Restrictions::Map))) break;
        Vector3 goal = PositionOver(*centre + heightOffset);
        progress = std::min(progress + Clock::Delta() / duration, 1.f);
        Approach(goal, progress);
        // Arrival is a full progress or less than half a unit to go, so a moving target can't put
        // it off for good. Once reached, it stays so and the loop only follows.
        if (reached || (progress < 1 && glm::distance(GetObject().Position(), goal) >= FollowTolerance)) continue;
        reached = true;
        // The following goes on, but touches are watched again, so the player can take over.
        HandBack();
        // Last before the wait, since a subscriber may begin the next flight.
        Guarded(this, [] { OnCameraReach.CallAndClear(); });
    }
    // A single target becomes the scroll point itself, without ShowCameraOffset. Otherwise the
    // camera stays where it stands.
    if (centre && targets.size() == 1) ScrollTo(*centre + heightOffset);
    else ScrollToOwnPosition();
    showTargets.clear();
    show = false;
    HandBack();
    // With the targets already cleared, a subscriber that calls StopFollow doesn't raise this
    // again.
    OnStopFollow();
}
