#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
}

// Gives the triggers "Start" and "End" to several animators at once.
class AnimatorSync : public Component {
    OBJECT(AnimatorSync, Component)
public:
    void StartAnimate() { Trigger("Start"); }
    void StopAnimate() { Trigger("End"); }

private:
    void Trigger(std::string_view name);

    std::vector<Ref<Animator>> _animators;
};
