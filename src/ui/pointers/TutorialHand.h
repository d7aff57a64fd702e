#pragma once

#include "ui/pointers/FloatingElement.h"

namespace Engine {
class Sprite;
}

// A hand that appears, presses, drags along its targets, lets go and fades, again and again.
class TutorialHand : public FloatingElement {
    OBJECT(TutorialHand, FloatingElement)
public:
    void OnEnable() override;
    void OnDisable() override { OnHide(); }

protected:
    void OnShow() override { StartRoutine(cycle, Animate()); }
    void OnHide() override { cycle.Stop(); }

private:
    Routine Animate();

    Ref<Sprite> spriteNormal, spritePressed;
    Ref<TweenAlpha> tweener;  // of the picture, in each round

    Ref<Image> img;
    RoutineHandle cycle;
};
