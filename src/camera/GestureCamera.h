#pragma once

#include "camera/FrameRatePolicy.h"
#include "camera/ZoomingCamera.h"

// The layer of GameCamera that reads the fingers: the only place where touches on the world become taps, long
// presses, scrolls and pinches. A mouse pinches with its wheel.
class GestureCamera : public ZoomingCamera, public FrameRatePolicy {
    OBJECT(GestureCamera, ZoomingCamera)
public:
    using OnPreClickDelegate = Event<bool /*clicksAllowed*/>;
    using OnPressDelegate = Event<bool /*clicksAllowed*/>;

    // In the order of a press. Every press raises the first, also one on the interface.
    static inline OnPreClickDelegate OnPreClick;
    // One "no" drops the press: it raises nothing more.
    static inline Hook<bool()> OnClickValidate;
    // One "yes" lets the press charge, from 0 to 1, into a long one.
    static inline Hook<bool()> OnClickBeginCharge;
    static inline Event<float> OnClickCharging;
    static inline Event<> OnClickCharged;
    // When a scroll or a pinch begins, and when the press ends; whether it charged or not.
    static inline Event<> OnClickEndCharge;
    // A scroll ends when its inertia has died down, or the next press stops it.
    static inline Event<> OnScrollBegin, OnScrollEnd;
    // A tap.
    static inline OnPressDelegate OnClick;

    // Without an event system, always.
    static bool IsPointerOverUIObject();
    // A finger that has moved by so much, in pixels, may still only be tapping.
    bool IsWithinTap(Vector2 moved) const;

protected:
    void OnWake() override;
    void OnEnable() override { WatchTouches(); }
    // Again, after all routines were stopped.
    void WatchTouches();

private:
    struct Press;

    Routine ScrollControlRoutine();
    Routine ScrollDragRoutine();
    bool Charge(Press& press) const;
    void Drag(Press& press);
    Routine ScrollVelocity(Vector3 velocity);
    Routine PitchZoomRoutine();
    void ZoomByWheel(float notches);
    void Pinch(Vector2 from, Vector2 to, float newZoom);
    Vector3 GroundShiftOf(Vector2 screenPoint) const;

    float scrollDeadzone = 1;
    float LongPressDuration = 1;  // a tap may take a fifth of it

    // For the frame rate: a flight ends the watcher, and may outlast the press that began it. True at first, since a
    // game that nobody has touched yet has nothing to do either.
    bool wasPressed = true;
    RoutineHandle watcher, inertia;
};
