#pragma once

#include "engine/anim/Easing.h"
#include "quests/steps/TutorialStage.h"

// Leads the camera's look along a curve through the points, and waits for it.
class TutorialActionCameraPath : public TutorialAction {
    OBJECT(TutorialActionCameraPath, TutorialAction)
public:
    static constexpr std::string_view Name = "Camera/Path";

    struct PathElement {
        RECORD(PathElement)
        Vector3 Position{};
        float Time = 1;  // only their sum counts: each section takes an equal share
    };

    std::vector<PathElement> path;
    EaseType easing = EaseType::Linear;

protected:
    void Begin() override;
    void End() override { flight.Stop(); }

private:
    Routine Fly();

    RoutineHandle flight;
};
