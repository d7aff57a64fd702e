#pragma once

#include "camera/GameCamera.h"
#include "quests/steps/TutorialStage.h"

// Sets a zoom going, and doesn't wait for it.
class TutorialActionCameraZoom : public TutorialAction {
    OBJECT(TutorialActionCameraZoom, TutorialAction)
public:
    static constexpr std::string_view Name = "Camera/Zoom";

    GameCamera::ZoomLevel Zoom = GameCamera::ZoomLevel::Normal;

protected:
    void Begin() override;
};
