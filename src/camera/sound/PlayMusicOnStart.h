#pragma once

#include "core/data/SoundId.h"
#include "engine/scene/Component.h"

// Plays a sound at the listener when its object starts, without asking the music's switch.
class PlayMusicOnStart : public Component {
    OBJECT(PlayMusicOnStart, Component)
public:
    SoundId audioID;

    void OnStart() override;
};
