/*
 * Passes a zoom level to the camera, if there is one, and completes at once.
 */
#include "game_steps/camera/TutorialActionCameraZoom.h"

#include "engine/object/Fields.h"

FIELDS(TutorialActionCameraZoom, Zoom)
CONSTANTS(TutorialActionCameraZoom, Name)

void TutorialActionCameraZoom::Begin() {
    if (GameCamera* camera = GameCamera::Instance()) camera->Zoom(Zoom);
    Complete();
}
