#pragma once

#include "engine/anim/TimelineTrack.h"

// Lets a cutscene lead the game's camera, which stays where the last clip left it:
//
//   { "is": "TimelineCameraTrack", "clips": [{ "TargetCamera": "shots/harbour", "length": 3, "fadeIn": 1 }] }
class TimelineCameraTrack : public TimelineTrack {
    OBJECT(TimelineCameraTrack, TimelineTrack)
    const TypeInfo& ClipType() const override;
};
