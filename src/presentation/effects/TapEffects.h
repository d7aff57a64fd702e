#pragma once

#include "core/data/SoundId.h"
#include "engine/scene/Component.h"

namespace Engine {
class ParticleSystem;
}

// Answers a tap on the world: its object goes to the ground under the finger, and plays.
class TapEffects : public Component {
    OBJECT(TapEffects, Component)
public:
    void OnStart() override;

private:
    void OnClick(bool clicksAllowed);

    Ref<ParticleSystem> effect;
    SoundId sound;
};
