#pragma once

#include "engine/anim/TimelineClip.h"

class Sound;

// Starts a sound as its clip begins, and leaves it to play out.
class AudioFXPlayable : public TimelineBehaviour {
public:
    RECORD(AudioFXPlayable)

    Ref<::Sound> Sound;
    Vector3 Position;  // from the parent, mirrored with it
    float Volume = 1;
    Ref<SceneObject> parent;  // the timeline's object; without one the sound plays at the listener

    void OnPlay(const TimelineMoment&) override;
};
