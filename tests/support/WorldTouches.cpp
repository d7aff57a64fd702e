/*
 * Touches the world as a finger would: points go through the camera to the screen, and the input
 * is spread over frames. Press, MoveTo and Release can be chained by a test, and Tap and Drag are
 * built from the same steps. Over does the timing for the movements and the holding.
 */
#include "support/WorldTouches.h"

#include "camera/GameCamera.h"
#include "engine/draw/Camera.h"
#include "engine/scene/FrameLoop.h"
#include "engine/system/Input.h"
#include "support/TestInterface.h"

namespace WorldTouches {

namespace {

constexpr double FrameTime = 1.0 / 60;

void RunFrame() { FrameLoop::Run(FrameTime); }

// Before each frame the step is told the share of the time that will have passed with it.
void Over(double seconds, const std::function<void(float)>& step) {
    // Half a second gives 30 frames. Less than half a frame rounds to none, and then the step
    // isn't called.
    int frames = RoundTo(seconds / FrameTime);
    for (int frame = 1; frame <= frames; ++frame) {
        step(float(frame) / float(frames));
        RunFrame();
    }
}

void Slide(Vector2 to, double seconds) {
    Vector2 from = Input::PointerPosition();
    // At least one frame, so that the pointer reaches its goal even in 0 seconds.
    Over(std::max(seconds, FrameTime), [&](float share) { Input::Move(Lerp(from, to, share)); });
}

}

Vector2 ScreenPoint(Vector3 point) { return GameCamera::GetCamera()->WorldToScreen(point); }

void LookAt(Vector3 point) {
    GameCamera& camera = *GameCamera::Instance();
    camera.ShowInstant(GameCamera::PointFlattenHeight(point));
    camera.Zoom(camera.DefaultZoom(), true);
    RunFrame();
}

void Tap(Vector3 point) {
    Press(point);
    Release();
}

void Drag(Vector3 from, Vector3 to, double seconds) {
    // Taken before the press, since the camera may move during the drag.
    Vector2 end = ScreenPoint(to);
    Press(from);
    Slide(end, seconds);
    Release();
}

void Pinch(Vector3 centre, float factor, double seconds) {
    // The fingers start 200 apart; a factor of 2 ends with 400.
    Vector2 middle = ScreenPoint(centre), reach(100, 0);
    Input::Press(middle - reach, 0);
    Input::Press(middle + reach, 1);
    RunFrame();
    Over(seconds, [&](float share) {
        Input::Move(middle - reach * Lerp(1.f, factor, share), 0);
        Input::Move(middle + reach * Lerp(1.f, factor, share), 1);
    });
    Input::Release(1);
    Release();
}

void Press(Vector3 point, double holdSeconds) {
    TestInterface::LookBeforeTouching(ScreenPoint(point));
    // Computed anew, because the frames spent waiting may have moved the camera.
    Input::Press(ScreenPoint(point));
    Over(FrameTime + holdSeconds, [](float) {});
}

void MoveTo(Vector3 point, double seconds) { Slide(ScreenPoint(point), seconds); }

void Release() {
    Input::Release();
    RunFrame();
}

}
