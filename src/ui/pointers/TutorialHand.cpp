/*
 * Runs a looping coroutine that fades the hand's picture in, swaps in the pressed sprite, slides
 * it along the targets and fades it out again. OnEnable has to find the picture and set up the
 * tweener before it starts the loop, because Animate ends at once when either is missing.
 */
#include "ui/pointers/TutorialHand.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "presentation/tweens/TweenAlpha.h"

FIELDS(TutorialHand, spriteNormal, spritePressed, tweener)

static constexpr float HandFadeSeconds = 0.5f, TargetsPerSecond = 1.5f;
// Of a step: it stays pressed that long before the first target and after the last.
static constexpr float HandRest = 0.1f;

void TutorialHand::OnEnable() {
    Base::OnEnable();
    img = GetObject().GetComponentBelow<Image>();
    if (!img) throw std::logic_error("A hand needs a picture");
    // A tweener that is already set keeps its own range and duration.
    if (!tweener) {
        img->GetObject().GetOrAddComponent<Group>();
        tweener = &img->GetObject().AddComponent<TweenAlpha>();
        tweener->from = 0;
        tweener->to = 1;
        tweener->duration = HandFadeSeconds;
    }
    OnShow();
}

Routine TutorialHand::Animate() {
    while (img && tweener) {
        img->SetSprite(spriteNormal);
        SetCurrentTarget(0);
        tweener->SetTweenFactor(0);
        tweener->PlayForward();
        co_await EndOfFrame();
        while (tweener->IsEnabled()) co_await NextFrame();

        img->SetSprite(spritePressed);
        // Here t counts targets, not seconds: three targets run from -0.1 to 2.1, about 1.5
        // seconds. Without targets the loop is skipped.
        for (float t = -HandRest; t <= float(Targets().size()) - 1 + HandRest;) {
            SetCurrentTarget(t);
            t += Clock::Delta() * TargetsPerSecond;
            co_await NextFrame();
        }

        img->SetSprite(spriteNormal);
        tweener->PlayReverse();
        while (tweener->IsEnabled()) co_await NextFrame();
    }
}
