#pragma once

#include "camera/sound/timeline/AudioFXPlayable.h"

// A clip of an AudioFXTrack.
class AudioFX : public TimelineClip {
    OBJECT(AudioFX, TimelineClip)
public:
    AudioFXPlayable Settings;

    // Its label: the name of its sound.
    std::string LogName() const override;
    std::unique_ptr<TimelineBehaviour> CreateBehaviour(TimelinePlayer& player) const override;

protected:
    float NaturalLength() const override;
};
