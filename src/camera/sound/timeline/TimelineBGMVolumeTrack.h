#pragma once

#include "engine/anim/TimelineTrack.h"

// Turns the music down for a cutscene:
//
//   { "is": "TimelineBGMVolumeTrack", "clips": [{ "Volume": 0.3, "length": 5, "fadeIn": 1, "fadeOut": 1 }] }
class TimelineBGMVolumeTrack : public TimelineTrack {
    OBJECT(TimelineBGMVolumeTrack, TimelineTrack)
public:
    std::unique_ptr<TimelineMixer> CreateMixer(TimelinePlayer&) const override;

private:
    const TypeInfo& ClipType() const override;
};
