#pragma once

#include "core/data/SoundId.h"
#include "engine/scene/Spawned.h"

class AudioObject;

// A sound on its object, when that starts, is shown or is hidden.
class PlaySoundOnStart : public Component {
    OBJECT(PlaySoundOnStart, Component)
public:
    SoundId audioID;
    bool PlayOnStart = false, PlayOnEnable = false, PlayOnDisable = false;
    bool StopOnDisable = false;  // with a fade; without this, hiding the object cuts the sound off

    void Play();

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Spawned<AudioObject> sound;
};
