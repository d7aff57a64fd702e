/*
 * Moves the object to GameCamera::PointCamera in each late frame; without a camera instance it
 * stays put.
 */
#include "presentation/effects/CameraSpaceParticles.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"

FIELDS(CameraSpaceParticles)

void CameraSpaceParticles::OnLateFrame() {
    if (GameCamera::Instance()) GetObject().SetPosition(GameCamera::PointCamera());
}
