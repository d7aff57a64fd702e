#pragma once

#include "engine/anim/Curve.h"
#include "ui/pointers/FloatingElement.h"

class FloatLinearTweener;

// An arrow that bobs toward its target. Its picture is its first child.
class TutorialArrow : public FloatingElement {
    OBJECT(TutorialArrow, FloatingElement)
public:
    // The pointer's place is that of the picture's tip, or else of its middle.
    void Aim(float rotation, bool byTip);
    // Once, higher than it bobs. While it does, it doesn't begin anew.
    void Jump();

    void OnEnable() override;

protected:
    // Above a thing of the world it leaves its bubbles and its sign in sight; it is not seen through a window.
    void OnUpdate(const TargetElement& left, const TargetElement& right, float mix) override;

private:
    SceneObject& Picture() const { return *GetObject().Children().at(0); }
    void SetupTweener();
    void Bob(float value);
    void RiseAbove(const SceneObject& thing, bool isFlat);

    Curve tweenerCurve;  // without keys it changes nothing
    Vector3 fromScale{0.9f, 1.1f, 1}, toScale{1.1f, 0.9f, 1};
    Vector3 fromPosition{0, -20, 0}, toPosition{0, 20, 0};

    Ref<FloatLinearTweener> tweener;
    double jumpBegan = -INFINITY;
    bool isByTip = false, isUpright = true;
};
