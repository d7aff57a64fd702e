/*
 * Turns the path's points into one spline and moves the camera's look along it frame by frame,
 * eased over the summed times. A single point is shown at once, and an empty path just completes.
 */
#include "game_steps/camera/TutorialActionCameraPath.h"

#include "camera/GameCamera.h"
#include "engine/anim/Spline.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(TutorialActionCameraPath::PathElement, Position, Time)
FIELDS(TutorialActionCameraPath, path, easing)
CONSTANTS(TutorialActionCameraPath, Name)

static void LookAtPathPoint(Vector3 point) {
    if (GameCamera* camera = GameCamera::Instance()) camera->ShowInstant(point);
}

void TutorialActionCameraPath::Begin() {
    if (path.size() > 1) return StartRoutine(flight, Fly());
    if (!path.empty()) LookAtPathPoint(path.front().Position);
    Complete();
}

Routine TutorialActionCameraPath::Fly() {
    std::vector<Vector3> points;
    float total = 0;
    for (const PathElement& element : path) {
        points.push_back(element.Position);
        total += element.Time;
    }
    const std::vector<Vector3> curve = Spline::ControlPoints(points);
    // Times of 1 and 3 make 4 seconds in all, so a frame of 0.1 adds 0.025. Without a positive
    // total, progress starts at 1 and the loop body runs once, at the curve's end.
    float progress = total > 0 ? 0 : 1;
    do {
        LookAtPathPoint(Spline::PointAt(curve, Ease(easing, progress)));
        if (total > 0) progress += Clock::Delta() / total;
        co_await NextFrame();
    } while (progress < 1);
    Complete();
}
