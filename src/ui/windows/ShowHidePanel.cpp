/*
 * Each request becomes one run of a linear tweener that writes its value to the image's alpha. The
 * image is switched off once a fade to nothing ends.
 */
#include "ui/windows/ShowHidePanel.h"

#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "presentation/tweens/FloatLinearTweener.h"

FIELDS(ShowHidePanel, Image, Alpha)
METHODS(ShowHidePanel, SetVisible)

// Its parent wakes first, and may ask for a fade at once.
void ShowHidePanel::Prepare() {
    if (visibleAlpha) return;
    if (!Image) Image = &GetObject().GetOrAddComponent<Engine::Image>();
    if (!Alpha) Alpha = &GetObject().GetOrAddComponent<FloatLinearTweener>();
    // Read before the alpha is zeroed below, or an image that starts switched off would have
    // nothing to fade in to.
    visibleAlpha = Image->GetColor().a;
    if (!Image->IsEnabled()) Image->SetAlpha(0);
    Alpha->value = Image->GetColor().a;
    Alpha->onApplyValue = {Image, [image = Image](float alpha) { image->SetAlpha(alpha); }};
}

void ShowHidePanel::SetVisible(bool isVisible, float speed) {
    Prepare();
    Image->SetEnabled(true);
    // A fade turned round at alpha 0.4 goes on from 0.4.
    Alpha->from = Alpha->value;
    Alpha->to = isVisible ? *visibleAlpha : 0;
    Alpha->forwardSpeed = Alpha->reverseSpeed = speed;
    Alpha->onFinished = isVisible ? nullptr : Callback<bool>(this, [this](bool) { FinishHiding(); });
    Alpha->ResetToBeginning();
    Alpha->PlayForward();
}

void ShowHidePanel::FinishHiding() {
    Image->SetEnabled(false);
    OnHidden();
}
