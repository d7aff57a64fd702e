#pragma once

#include "quests/steps/TutorialStage.h"

class GameCamera;

// Moves the camera's own object in a straight line, and waits for it. Today's lessons take
// TutorialActionCameraMove, which brings it to the targets.
class TutorialActionCameraMoveAt : public TutorialAction {
    OBJECT(TutorialActionCameraMoveAt, TutorialAction)
public:
    static constexpr std::string_view Name = "Camera/MoveAt";

    Vector3 CameraTransformPosition{};
    float Duration = 0;
    bool TransformCamera = true;  // without it the position is a point to show, and nothing is waited for

protected:
    void Begin() override;
    void End() override { mover.Stop(); }

private:
    Routine Move(Ref<GameCamera> camera);

    RoutineHandle mover;
};
