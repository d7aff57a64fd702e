#pragma once

#include "quests/steps/TutorialStage.h"

namespace Engine {
class Animator;
}

// Waits until the first target with an animator has played the present round of its state.
class TutorialActionWaitForAnim : public TutorialAction {
    OBJECT(TutorialActionWaitForAnim, TutorialAction)
public:
    static constexpr std::string_view Name = "Visual/WaitForAnim";

    float Offset = 0;  // so many seconds later, or earlier

protected:
    void Begin() override;
    void End() override;

private:
    Animator* FindAnimator();
    Routine WaitForEnd(Ref<Animator> animator);
};
