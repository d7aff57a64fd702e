#pragma once

#include "engine/scene/Component.h"

// Plays a sound at its object's place for the events of a clip: [0.1, "PlaySound", "pop"]. The sound outlasts it.
class PlaySoundAnimator : public Component {
    OBJECT(PlaySoundAnimator, Component)
public:
    void Play(std::string_view name);
    void PlaySound(std::string_view name) { Play(name); }
};
