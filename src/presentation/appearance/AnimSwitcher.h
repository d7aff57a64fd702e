/*
 * Declares a batch animator with a list of animators and two state names: being enabled plays
 * OffAnim, and Show plays OnAnim.
 */
#pragma once

#include "presentation/appearance/BatchAnimatorBase.h"

namespace Engine {
class Animator;
}

// Switches several animators from one state to another.
class AnimSwitcher : public BatchAnimatorBase {
    OBJECT(AnimSwitcher, BatchAnimatorBase)
public:
    RoutineHandle Show() override;

    void OnEnable() override { Play(OffAnim); }

private:
    void Play(std::string_view state);

    std::vector<Ref<Animator>> Targets;
    std::string OffAnim, OnAnim;
};
