#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
class ClipPlayer;
}

// Whenever it is shown, its animations begin somewhere in their course and at a speed of their own, so that no two move
// in step. Where data names none, it takes all at and below its object.
class AnimationsRandomize : public Component {
    OBJECT(AnimationsRandomize, Component)
public:
    void OnLoaded() override;
    void OnEnable() override;

private:
    float RandomSpeed() const;
    void Randomize(ClipPlayer& player) const;

    Vector2 SpeedRange{1};
    std::vector<Ref<Animator>> Animators;
    std::vector<Ref<ClipPlayer>> Legacy;
};
