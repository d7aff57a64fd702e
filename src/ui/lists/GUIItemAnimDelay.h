#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
}
class GUIItem;

// Holds an entry's animators for a moment that depends on its index, so that a list appears as a wave.
class GUIItemAnimDelay : public Component {
    OBJECT(GUIItemAnimDelay, Component)
public:
    // Seconds. It rises up to index 6, and is no delay from 12 on.
    static float GetDelayForIndex(int index);
    static Routine WaitForTurn(Ref<GUIItem> entry);

    void OnLoaded() override;
    void OnEnable() override { StartRoutine(waiting, Appear()); }

private:
    Routine Appear();
    void SetSpeed(float speed);

    Ref<GUIItem> Owner;                    // the nearest above, unless one is named
    std::vector<Ref<Animator>> Animators;  // all below, unless some are named

    RoutineHandle waiting;
};
