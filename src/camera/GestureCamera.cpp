#include "camera/GestureCamera.h"

#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/EventSystem.h"

FIELDS(GestureCamera, scrollDeadzone, LongPressDuration, FPS_Max, FPS_Mid, FPS_Min)

namespace {

// Per second.
constexpr float VelocitySmoothing = 30, MaxScrollSpeed = 150, InertiaDamping = 10;
constexpr float RestingSpeed = std::numbers::sqrt2_v<float> / 2;
// How much of a long press may pass before its release is no tap any more.
constexpr float TapShare = 0.2f;
constexpr float ZoomPerNotch = 0.07f;

// A finger that has lifted is listed for one more frame, without having moved: it would hide the direction in which
// a pinch ended.
bool IsStillDown(size_t index, int finger) {
    auto touches = Input::Touches();
    return index < touches.size() && touches[index].finger == finger && touches[index].phase != Touch::Phase::Ended;
}

struct FingerSpan {
    Vector2 middle;
    float length;
};

FingerSpan SpanOfFirstTwoFingers() {
    Vector2 first = Input::Touches()[0].position, second = Input::Touches()[1].position;
    return {(first + second) * 0.5f, glm::distance(first, second)};
}

}

struct GestureCamera::Press {
    Vector3 dragOrigin = PointMouse();
    Vector2 dragStartScreenPoint = Input::PointerPosition();
    int fingerId = Input::Touches().front().finger;
    Vector3 scrollVelocity;
    float longPressProgress = 0;
    bool isClick = true, useLongPress = false, isScrolling = false;

    void CancelLongPress() {
        useLongPress = false;
        OnClickEndCharge();
    }
    void BeginScroll() {
        CancelLongPress();
        isClick = false;
        OnScrollBegin();
        isScrolling = true;
    }
};

void GestureCamera::OnWake() {
    Base::OnWake();
    DynamicFPSInit(*routines);
}

void GestureCamera::WatchTouches() {
    if (!watcher) StartRoutine(watcher, ScrollControlRoutine());
}

bool GestureCamera::IsPointerOverUIObject() {
    EventSystem* events = EventSystem::Current();
    return !events || events->ObjectAt(Input::PointerPosition());
}

Routine GestureCamera::ScrollControlRoutine() {
    while (true) {
        co_await NextFrame();
        bool pressed = !Input::Touches().empty();
        if (std::exchange(wasPressed, pressed) != pressed) SetFPS(pressed);
        if (Input::Wheel() != 0 && !IsPointerOverUIObject()) ZoomByWheel(Input::Wheel());
        if (!Input::PointerWentDown()) continue;

        // A subscriber that fails costs this press, not all later ones.
        try {
            OnPreClick(!IsRestricted(Restrictions::Clicks));
            if (!IsPointerOverUIObject()) co_await ScrollDragRoutine();
        } catch (...) {
            LogFailure(this);
        }
    }
}

Routine GestureCamera::ScrollDragRoutine() {
    if (!OnClickValidate.All(true)) co_return;
    // The finger catches the map while it still glides.
    if (inertia.Stop()) OnScrollEnd();
    Press press;
    press.useLongPress = OnClickBeginCharge.Any(false);

    while (IsStillDown(0, press.fingerId)) {
        if (press.useLongPress && Charge(press)) break;
        if (!press.isScrolling && !IsWithinTap(Input::PointerPosition() - press.dragStartScreenPoint))
            press.BeginScroll();
        if (Input::Touches().size() >= 2) {
            press.CancelLongPress();
            StartRoutine(PitchZoomRoutine());
            if (press.isScrolling) OnScrollEnd();
            co_return;
        }
        if (!press.isClick && !IsRestricted(Restrictions::Move)) Drag(press);
        co_await NextFrame();
    }

    press.CancelLongPress();
    if (press.isScrolling) StartRoutine(inertia, ScrollVelocity(press.scrollVelocity));
    else if (press.isClick && Input::PointerWentUp()) OnClick(!IsRestricted(Restrictions::Clicks));
}

// True once the long press is complete.
bool GestureCamera::Charge(Press& press) const {
    press.longPressProgress = std::min(press.longPressProgress + Clock::Delta() / LongPressDuration, 1.f);
    bool complete = press.longPressProgress >= 1;
    // Below 60 frames a second a release is seen later, so a tap gets more time.
    if (complete || press.longPressProgress > TapShare * std::max(Clock::SmoothDelta() * 60, 1.f))
        press.isClick = false;
    OnClickCharging(press.longPressProgress);
    if (complete) OnClickCharged();
    return complete;
}

bool GestureCamera::IsWithinTap(Vector2 moved) const {
    return glm::dot(moved, moved) <= Screen::Dpi() * scrollDeadzone;
}

// The camera still stands where the last frame put it, so this shift brings the pressed point back under the finger.
void GestureCamera::Drag(Press& press) {
    Vector3 shift = press.dragOrigin - PointMouse();
    ScrollBy(shift);
    if (float seconds = Clock::Delta(); seconds > 0) {
        Vector3 smoothed = Lerp(press.scrollVelocity, shift / seconds, seconds * VelocitySmoothing);
        press.scrollVelocity = ClampMagnitude(smoothed, MaxScrollSpeed);
    }
}

Routine GestureCamera::ScrollVelocity(Vector3 velocity) {
    while (glm::length(velocity) > RestingSpeed) {
        ScrollBy(velocity * Clock::Delta());
        velocity = Lerp(velocity, {}, Clock::Delta() * InertiaDamping);
        co_await NextFrame();
    }
    OnScrollEnd();
}

Routine GestureCamera::PitchZoomRoutine() {
    TakeOverZoom();
    std::array touchIDs{Input::Touches()[0].finger, Input::Touches()[1].finger};
    FingerSpan old = SpanOfFirstTwoFingers();
    co_await NextFrame();

    while (IsStillDown(0, touchIDs[0]) && IsStillDown(1, touchIDs[1])) {
        FingerSpan now = SpanOfFirstTwoFingers();
        float factor = old.length > 0 && now.length > 0 ? old.length / now.length : 1;
        Pinch(old.middle, now.middle, Clamp01(GetZoom() * factor));
        old = now;
        co_await NextFrame();
    }
    ClampZoom();
}

// No glide follows: it would add a whole level to each notch.
void GestureCamera::ZoomByWheel(float notches) {
    TakeOverZoom();
    Pinch(Input::PointerPosition(), Input::PointerPosition(), WithinLevels(GetZoom() - notches * ZoomPerNotch));
}

// The ground that was seen at the one point of the screen is then seen at the other, at the new size.
void GestureCamera::Pinch(Vector2 from, Vector2 to, float newZoom) {
    ScrollBy(GroundShiftOf(from));
    TrySetZoom(newZoom);
    ScrollBy(-GroundShiftOf(to));
}

// From the ground in the middle of the screen to the ground at that point, at the present size.
Vector3 GestureCamera::GroundShiftOf(Vector2 screenPoint) const {
    Vector2 size = GetCamera()->PixelSize();
    Vector2 inView = (screenPoint * 2.f - size) * GetCamera()->orthographicSize / size.y;
    Vector3 shift = GetObject().Rotation() * Vector3(inView, 0);
    return shift + shift.y * ScrollMod();
}
