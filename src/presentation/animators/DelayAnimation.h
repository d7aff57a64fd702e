#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
}

// Holds an animator still for a while, from its first frame on.
class DelayAnimation : public Component {
    OBJECT(DelayAnimation, Component)
public:
    void Restart();

    void OnStart() override { Restart(); }

private:
    Ref<Animator> animator;
    float delay = 0;
};
