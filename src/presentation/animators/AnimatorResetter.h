#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
}

// When its object is shown again, an animator keeps its state but gives up the pose in which it was hidden.
class AnimatorResetter : public Component {
    OBJECT(AnimatorResetter, Component)
public:
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override { requireRestore = true; }

private:
    Ref<Engine::Animator> Animator;  // else the first at or below its object
    bool requireRestore = false;
};
