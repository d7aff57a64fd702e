/*
 * Moves a shown number towards a target in steps that several keys can share. AnimationStart
 * registers a key with its steps, AnimationStep advances the number, pulses the icon and uses up
 * one step of the key, and AnimationEnd jumps to the target once no key is left. Pulses light the
 * icon through two tweens and an additive material, and the end of the final pulse puts the normal
 * one back.
 */
#include "ui/counters/ResourceIndicator.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/effects/AudioController.h"
#include "presentation/switching/Materials.h"
#include "presentation/tweens/TweenColor.h"
#include "presentation/tweens/TweenScale.h"
#include "ui/bars/CounterNumber.h"
#include "ui/bars/UIValueSlider.h"

FIELDS(ResourceIndicator, slider, label, shortForm, minShort, groupDigits, icon, iconScaleTweener, iconColorTweener,
       soundOnHit, isCustom, defaultColor, targetColor)

static constexpr float HitSeconds = 0.1f, PulseScale = 1.1f;

static void Restart(UITweener* tween, float duration) {
    if (!tween) return;
    tween->duration = duration;
    tween->ResetToBeginning();
    tween->PlayForward();
}

SceneObject& ResourceIndicator::Target() const { return icon ? icon->GetObject() : GetObject(); }

// From 0 to 10 with 4 steps left, the number goes to 2.5, 5, 7.5 and 10. The last step returns the
// target itself, so no rounding error stays.
double ResourceIndicator::NextShare() const {
    return stepsCount > 1 ? value + (targetValue - value) / stepsCount : targetValue;
}

double ResourceIndicator::VisualValue() const { return stepsCount > 0 ? NextShare() : value; }

void ResourceIndicator::Init(double total) {
    SetValue(total, true);
    if (slider) slider->Init(total);
}

void ResourceIndicator::SetValue(double shown) {
    value = shown;
    if (label) label->SetText(CounterNumber(shown, shortForm && shown >= minShort, groupDigits));
    if (slider) slider->Set(targetValue, false);
}

void ResourceIndicator::SetValue(double shown, bool setTargetValue) {
    // Set first, as the other overload sends the target to the bar.
    if (setTargetValue) targetValue = shown;
    SetValue(shown);
}

void ResourceIndicator::SetMax(int maxValue) {
    if (slider) slider->SetMax(maxValue);
}

void ResourceIndicator::SetTargetValue(double total, int moreSteps) {
    targetValue = total;
    stepsCount += moreSteps;
    if (slider) slider->Set(total, false);
}

void ResourceIndicator::AnimationStart(const Object& key, double total, int stepCount) {
    // From 0 steps the count in AnimationStep would go to -1 and never meet the 0 that ends the
    // key.
    stepCount = std::max(stepCount, 1);
    if (!usages.emplace(key.Id(), stepCount).second)
        throw std::logic_error(Format("The animation of {0} is already running", key.LogName()));
    targetValue = total;
    stepsCount += stepCount;
    if (usages.size() == 1) OnAnimationStart();
}

void ResourceIndicator::AnimationStep(const Object* key) {
    // Read before the count goes down, as the distance is divided by the steps left including this
    // one.
    const double next = NextShare();
    stepsCount = std::max(stepsCount - 1, 0);
    SetValue(next);
    if (!key) return;
    if (!IsRunning(*key))
        return Log::Warning("AnimatiomStep is called more times, than registered StepCount for " + key->LogName(),
                            this);

    OnAnimationStep(*key);
    // A listener may have ended the key, and a hit after the final pulse would leave the icon lit.
    if (!IsRunning(*key)) return;
    AnimationStep();
    if (--usages.at(key->Id()) == 0) AnimationEnd(*key);
}

void ResourceIndicator::AnimationEnd(const Object& key) {
    // The key is erased before listeners are told, and one that isn't running is ignored, so
    // ending a key twice does nothing more.
    if (!usages.erase(key.Id())) return;
    OnAnimationFinish(key);
    if (!usages.empty()) return;
    OnAnimationEnd();
    OnAllAnimationsFinished();
}

// A key that ended early leaves its unused steps in the count; here they are dropped and the
// number jumps to the exact target.
void ResourceIndicator::OnAnimationEnd() {
    SetValue(targetValue);
    stepsCount = 0;
    FinalPulse();
}

void ResourceIndicator::Pulse() { Flash(HitSeconds, defaultColor, targetColor); }

void ResourceIndicator::FinalPulse(float duration) {
    // Only the final pulse asks for ColorTweenerOnFinished; a hit leaves the icon on the additive
    // material.
    if (iconColorTweener)
        iconColorTweener->onFinished.Add(EventDelegate::Of<&ResourceIndicator::ColorTweenerOnFinished>(this), true);
    Flash(duration, baseColorFrom, baseColorTarget);
}

// The colours are light that is added: on the normal material they would blacken the icon.
void ResourceIndicator::Flash(float duration, Color customFrom, Color customTo) {
    if (icon && iconColorTweener) icon->SetMaterial(Materials::Swap(&icon->GetMaterial(), SpriteMode::Additive));
    // While hidden the tween must keep its own colours, as OnEnable reads the base colours from
    // it.
    if (GetObject().IsActiveInScene()) SetFlashColors(customFrom, customTo);
    Restart(iconScaleTweener, duration);
    Restart(iconColorTweener, duration);
    if (!soundOnHit.empty()) AudioController::Play(soundOnHit);
}

void ResourceIndicator::SetFlashColors(Color from, Color to) {
    if (!isCustom || !iconColorTweener) return;
    iconColorTweener->from = from;
    iconColorTweener->to = to;
}

void ResourceIndicator::ColorTweenerOnFinished() {
    if (!icon) return;
    icon->SetMaterial(Materials::Swap(&icon->GetMaterial(), SpriteMode::Normal));
    icon->SetColor(Color::White);
}

void ResourceIndicator::IconEnable(bool enable) {
    if (icon) icon->SetEnabled(enable);
}

void ResourceIndicator::OnWake() {
    if (iconColorTweener) iconColorTweener->method = UITweener::Method::EaseInOut;
    if (!iconScaleTweener) return;
    iconScaleTweener->method = UITweener::Method::EaseInOut;
    // The icon jumps to 1.1 times its size and shrinks back to 1.
    iconScaleTweener->from = Vector3(PulseScale);
    iconScaleTweener->to = Vector3(1);
}

void ResourceIndicator::OnEnable() {
    if (iconColorTweener) {
        // Kept for the final pulse and OnDisable, since a custom hit overwrites them in the tween.
        baseColorFrom = iconColorTweener->from;
        baseColorTarget = iconColorTweener->to;
    }
    if (iconScaleTweener) Restart(iconScaleTweener, iconScaleTweener->duration);
}

// Or the next showing would take the colours of a hit for the tween's own.
void ResourceIndicator::OnDisable() { SetFlashColors(baseColorFrom, baseColorTarget); }
