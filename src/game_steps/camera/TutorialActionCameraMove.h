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
    // A hint for a player who may do as he likes: nothing that he sees well is flown to, and a touch ends the flight.
    // Nobody waits for it.
    bool GivesWay = false;

protected:
    void Begin() override;
    void End() override;

private:
    Routine Travel(Ref<GameCamera> camera);
    bool IsWellSeen(const GameCamera& camera);
    void StartFlight(GameCamera& camera);
    void FlyToEntities(GameCamera& camera, TargetList entities) const;
    void OnReach() { doContinue = true; }

    bool doContinue = false;
    RoutineHandle travel;
};
