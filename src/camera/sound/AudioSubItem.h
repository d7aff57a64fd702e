#pragma once

#include "core/data/SoundId.h"

namespace Engine {
class AudioClip;
}
class Sound;

// One of the things that a sound may play: a clip, or another sound. Times are seconds, pitches semitones.
struct AudioSubItem {
    RECORD(AudioSubItem)
    enum class Type { Clip, Item };

    Type SubItemType = Type::Clip;
    float Probability = 1;
    SoundId ItemModeAudioID;
    Ref<AudioClip> Clip;
    bool DisableOtherSubitems = false;
    float Volume = 1, RandomVolume = 0;  // random ranges of volume and pitch go both ways
    float PitchShift = 0, RandomPitch = 0;
    float Delay = 0, RandomDelay = 0;
    float Pan2D = 0;
    float ClipStartTime = 0, ClipStopTime = 0;  // a stop at 0 or less is the clip's end
    float FadeIn = 0;
    float FadeOut = 0;  // at its end, and at a stop that names no length
    bool RandomStartPosition = false;

    // Set at the sound's first play.
    Ref<Sound> Item;
    int SubItemId = 0;
    float SummedProbability = -1;

    bool IsValid() const;
    std::string ToString() const;
};
ENUM(AudioSubItem::Type, Clip, Item)
