#pragma once

#include "engine/anim/TimelineTrack.h"

// The sounds of a cutscene:
//
//   { "is": "AudioFXTrack", "clips": [{ "start": 2, "Settings": { "Sound": "bell", "Position": [3, 0, 0] } }] }
class AudioFXTrack : public TimelineTrack {
    OBJECT(AudioFXTrack, TimelineTrack)
    const TypeInfo& ClipType() const override;
};
