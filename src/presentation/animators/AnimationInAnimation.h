#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
}

// Lets the events of one animation drive another animator.
class AnimationInAnimation : public Component {
    OBJECT(AnimationInAnimation, Component)
public:
    void SwitchAnimation(std::string_view animName);
    void SetBool(std::string_view name, bool value);
    void SetTrigger(std::string_view name);

private:
    Ref<Animator> anim;
};
