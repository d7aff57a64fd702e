#pragma once

#include "engine/anim/TimelineClip.h"

// A clip of a TimelineCameraTrack.
class TimelineCameraAsset : public TimelineClip {
    OBJECT(TimelineCameraAsset, TimelineClip)
public:
    std::unique_ptr<TimelineBehaviour> CreateBehaviour(TimelinePlayer& player) const override;

private:
    // The path, from the player's object, of a camera that only gives position and size: author it switched off.
    std::string TargetCamera;
};
