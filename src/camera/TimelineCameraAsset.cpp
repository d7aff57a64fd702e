/*
 * Resolves the clip's stored path to a camera through the player and hands it to a new behaviour,
 * which the caller owns.
 */
#include "camera/TimelineCameraAsset.h"

#include "camera/TimelineCameraPlayable.h"
#include "engine/anim/TimelinePlayer.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"

FIELDS(TimelineCameraAsset, TargetCamera)

std::unique_ptr<TimelineBehaviour> TimelineCameraAsset::CreateBehaviour(TimelinePlayer& player) const {
    return std::make_unique<TimelineCameraPlayable>(player.Resolve<Camera>(TargetCamera));
}
