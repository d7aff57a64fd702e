/*
 * Slides the camera object to a fixed position over Duration and completes the step afterwards, or
 * hands the position to the camera as a point to show.
 */
#include "game_steps/camera/TutorialActionCameraMoveAt.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(TutorialActionCameraMoveAt, CameraTransformPosition, Duration, TransformCamera)
CONSTANTS(TutorialActionCameraMoveAt, Name)

void TutorialActionCameraMoveAt::Begin() {
    GameCamera* camera = GameCamera::Instance();
    if (!camera) return Complete();
    // A camera that still followed something would pull against the movement.
    camera->StopFollow();
    if (TransformCamera) return StartRoutine(mover, Move(camera));
    camera->Show(CameraTransformPosition, Duration);
    Complete();
}

Routine TutorialActionCameraMoveAt::Move(Ref<GameCamera> camera) {
    constexpr float nearEnough = 0.5f;
    const Vector3 start = camera->GetObject().Position();
    // The camera keeps within the map's borders, so it may never come near.
    for (float progress = 0; camera && progress < 1;) {
        if (glm::distance(camera->GetObject().Position(), CameraTransformPosition) <= nearEnough) break;
        // Progress goes by time, so the loop ends even if the camera is held back. With Duration
        // 2, a frame of 0.5 seconds adds 0.25; a Duration of zero goes straight to 1.
        progress = Duration > 0 ? std::min(progress + Clock::Delta() / Duration, 1.f) : 1;
        camera->MoveTo(Lerp(start, CameraTransformPosition, progress), false);
        co_await NextFrame();
    }
    co_await NextFrame();
    // The loop may break off up to 0.5 short, and this closes the gap.
    if (camera) camera->MoveTo(CameraTransformPosition, false);
    Complete();
}
