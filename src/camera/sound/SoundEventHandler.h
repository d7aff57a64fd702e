#pragma once

#include "engine/scene/Spawned.h"

class AudioObject;

// Plays and stops a sound on its object for the events of a clip: [0.2, "playSound", "bell"], ["end", "stopSound"].
class SoundEventHandler : public Component {
    OBJECT(SoundEventHandler, Component)
public:
    bool preventOverlap = true;
    bool remainOnDestroy = false;

    void playSound(std::string_view soundID);
    // Without a fade above 0, with the sound's own.
    void stopSound(float fade = -1);
    void stopPermanent(float fade = -1) { stopSound(fade); }
    void OnSoundEnded(AudioObject& finished);

    void OnDestroy() override { stopSound(); }

private:
    Spawned<AudioObject> player;
};
