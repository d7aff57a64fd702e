#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class ParticleSystem;
}

// Lets a clip's events start and stop particles. Where data names none, they are the first at or below its object.
class AnimatorParticleController : public Component {
    OBJECT(AnimatorParticleController, Component)
public:
    void Play();
    void Stop();

    void OnLoaded() override;

private:
    Ref<ParticleSystem> Target;
};
