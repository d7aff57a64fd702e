#pragma once

#include "camera/GameCamera.h"
#include "quests/steps/TutorialStage.h"

// Brings the camera to the targets, and to a zoom level: widening first and narrowing last keeps the way in view.
// It waits no longer than a short flight takes, and goes on when the step has ended.
class TutorialActionCameraMove : public TutorialAction {
    OBJECT(TutorialActionCameraMove, TutorialAction)
public:
    static constexpr std::string_view Name = "Camera/Move";

    GameCamera::ZoomLevel Zoom = GameCamera::ZoomLevel::Normal;
    bool Follow = false;
    bool ShowAll = false;  // else only the first entity is shown; all are followed either way
    bool WaitForAnimation = false;

protected:
    void Begin() override;
    void End() override;

private:
    Routine Travel(Ref<GameCamera> camera);
    // Gives the seconds that it takes.
    float StartZoom(GameCamera& camera) const;
    // The script may have gone on to others while the zoom came first.
    void StartFlight(GameCamera& camera, TargetList entities);
    void FlyToEntities(GameCamera& camera, TargetList entities) const;
    void OnReach() { isFlying = false; }

    bool isFlying = false;  // until it arrives, or another flight takes over
    RoutineHandle travel;
};
