#include "ui/pointers/TutorialArrow.h"

#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"
#include "presentation/tweens/FloatLinearTweener.h"

FIELDS(TutorialArrow, tweenerCurve, fromScale, toScale, fromPosition, toPosition)

static constexpr float BobLegsPerSecond = 2;

void TutorialArrow::Aim(float rotation, bool byTip) {
    GetObject().SetLocalEuler({0, 0, rotation});
    Frame::Of(Picture()).SetPivot({0.5f, byTip ? 0 : 0.5f});
}

void TutorialArrow::OnEnable() {
    Base::OnEnable();
    DestroyNow(tweener);
    SetupTweener();
}

void TutorialArrow::SetupTweener() {
    tweener = &Picture().AddComponent<FloatLinearTweener>();
    tweener->Set(0, 0, 1, BobLegsPerSecond, BobLegsPerSecond, {this, [this](float value) { Bob(value); }},
                 {this, [this](bool wasForward) { wasForward ? tweener->PlayReverse() : tweener->PlayForward(); }});
    Bob(0);
    tweener->PlayForward();
}

void TutorialArrow::Bob(float value) {
    float share = Clamp01(tweenerCurve.IsEmpty() ? value : tweenerCurve.Evaluate(value));
    Picture().SetLocalScale(Lerp(fromScale, toScale, share));
    Picture().SetLocalPosition(Lerp(fromPosition, toPosition, share));
}
