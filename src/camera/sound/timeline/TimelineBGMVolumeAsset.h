/*
 * Holds a clip's music volume in its data form and its running form; neither applies it.
 */
#pragma once

#include "engine/anim/TimelineClip.h"

// The mixer casts its inputs to this type to read Volume.
struct TimelineBGMVolumePlayable : TimelineBehaviour {
    float Volume = 0;
};

// A clip of a TimelineBGMVolumeTrack.
class TimelineBGMVolumeAsset : public TimelineClip {
    OBJECT(TimelineBGMVolumeAsset, TimelineClip)
public:
    float Volume = 0;

    std::unique_ptr<TimelineBehaviour> CreateBehaviour(TimelinePlayer&) const override;
};
