#pragma once

#include "engine/anim/TimelineTrack.h"

// Sets the music to the blend of the clips' volumes, and to 1 outside them.
class TimelineBGMVolumeMixerPlayable : public TimelineMixer {
public:
    static void SetVolume(float volume);

    void Mix(std::span<const TimelineInput> inputs, const TimelineMoment&) override;
    // A cutscene that ends or is skipped inside a clip must not leave the music down.
    void OnStop(const TimelineMoment&) override { SetVolume(1); }
};
