/*
 * Passes the target camera and the clip's weight to the game's camera each frame, unless either
 * camera is missing or the time isn't yet above 0.
 */
#include "camera/TimelineCameraPlayable.h"

#include "camera/GameCamera.h"
#include "engine/draw/Camera.h"

TimelineCameraPlayable::TimelineCameraPlayable(const Camera* target) : targetCamera(target) {}

void TimelineCameraPlayable::OnFrame(const TimelineMoment& moment) {
    GameCamera* camera = GameCamera::Instance();
    if (camera && targetCamera && moment.time > 0) camera->SyncCamera(*targetCamera, moment.weight, false);
}
