#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class AudioSource;
}

// Plays an audio clip, by its name, on a source: past the sounds' table, and so past the player's switch.
class PlaySoundAnimatorDirect : public Component {
    OBJECT(PlaySoundAnimatorDirect, Component)
public:
    void Play(std::string_view clip);

private:
    Ref<AudioSource> source;

    bool missed = false;
};
