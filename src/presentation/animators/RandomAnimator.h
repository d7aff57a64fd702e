#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
}

// Varies idle animations: now and then its object's animator gets a new "random" from 0 to 1 and, if it has that
// trigger, "switch". It runs from its first frame, while it is enabled.
class RandomAnimator : public Component {
    OBJECT(RandomAnimator, Component)
public:
    float TriggerInterval() const { return triggerInterval; }
    void SetTriggerInterval(float seconds) { triggerInterval = std::max(seconds, 2.f); }

    void OnStart() override { Begin(); }
    void OnEnable() override;
    void OnDisable() override { switcher.Stop(); }

protected:
    void Begin();

private:
    Routine Randomize();

    float triggerInterval = 2;
    Ref<Animator> animator;
    RoutineHandle switcher;
};
