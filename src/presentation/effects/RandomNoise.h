#pragma once

#include "core/data/SoundId.h"
#include "engine/scene/Component.h"

// Plays a sound from its object again and again while that is shown, after pauses of whole seconds of the game clock.
class RandomNoise : public Component {
    OBJECT(RandomNoise, Component)
public:
    // For whoever authors it.
    std::string RangePause() const;

    void OnEnable() override { Wait(playOnEnable); }
    void OnDestroy() override;

private:
    void Wait(bool play);

    SoundId sound;
    bool playOnEnable = true;
    int minPauseSec = 0;
    int randomPauseSec = 0;  // less than this is added to each pause
};
