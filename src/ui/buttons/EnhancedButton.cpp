/*
 * Drives the tweens of a button's parts. OnWake reads the settings for its type, completes the
 * rest values and prepares the tweens; OnPress then plays them forward on a press and back on a
 * release, while UpdateScale puts the parts to rest without playing. The start lists run parallel
 * to the tween lists, so one index means the same part in each.
 */
#include "ui/buttons/EnhancedButton.h"

#include "engine/draw/Material.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "presentation/effects/AudioController.h"
#include "presentation/switching/Materials.h"
#include "presentation/tweens/TweenColor.h"
#include "presentation/tweens/TweenScale.h"

FIELDS(EnhancedButton, buttonType, scaleTweener, startScale, colorTweener, startColor, startMaterial, isCustom)

// A part at rest stays so: its colour tween begins at black, which only the pressed material shows as no change.
static void Release(UITweener& tween) {
    if (tween.IsEnabled() || tween.TweenFactor() > 0) tween.PlayReverse();
}

void EnhancedButton::OnWake() {
    const auto* table = EnhancedButtonSettings::Instance();
    // Without a table or a row for this type, the settings keep their defaults.
    if (const auto* row = table ? (*table)[buttonType] : nullptr) settings = *row;
    // This must come before the tweens are prepared, because they take their end points from the
    // rest values.
    CompleteRestValues();
    for (size_t i = scaleTweener.size(); i-- > 0;) PrepareScaleTween(i);
    for (size_t i = colorTweener.size(); i-- > 0;) PrepareColorTween(i);
}

void EnhancedButton::CompleteRestValues() {
    // Begins after the entries that data gave: with two scales given for three tweens, only index
    // 2 is read from its tween. A null tween gets an entry too, which keeps the indices aligned.
    for (size_t i = startScale.size(); i < scaleTweener.size(); ++i)
        startScale.push_back(scaleTweener[i] ? scaleTweener[i]->Value() : Vector3(1));
    for (size_t i = startColor.size(); i < colorTweener.size(); ++i)
        startColor.push_back(colorTweener[i] ? colorTweener[i]->Value() : Color::White);
    for (size_t i = startMaterial.size(); i < colorTweener.size(); ++i)
        startMaterial.push_back(colorTweener[i] ? colorTweener[i]->GetMaterial() : nullptr);
}

void EnhancedButton::PrepareScaleTween(size_t index) {
    TweenScale* tween = scaleTweener[index];
    if (!tween) return Log::Warning(Format("Scale Tweeened [{0}] is null", index), this);
    tween->SetEnabled(false);
    tween->method = UITweener::Method::EaseInOut;
    tween->duration = settings.Duration;
    tween->from = startScale[index];
    // With the default factor of 0.9, a rest scale of 2 shrinks to 1.8.
    tween->to = startScale[index] * settings.PressedSize;
}

void EnhancedButton::PrepareColorTween(size_t index) {
    TweenColor* tween = colorTweener[index];
    if (!tween) return Log::Warning(Format("Color Tweeened [{0}] is null", index), this);
    tween->SetEnabled(false);
    tween->duration = settings.Duration;
    if (!isCustom) {
        tween->from = settings.PressedStartColor * startColor[index];
        tween->to = settings.PressedColor * startColor[index];
    }
    // The tween also finishes at the end of a press. Only a negative amount per delta, which means
    // that it ran backwards, brings back the rest material and colour.
    tween->AddOnFinished({this, [this, index] {
                              if (colorTweener[index]->AmountPerDelta() < 0) RestoreColor(index);
                          }});
}

void EnhancedButton::RestoreColor(size_t index) {
    colorTweener[index]->SetMaterial(startMaterial[index]);
    colorTweener[index]->SetValue(startColor[index]);
}

// False for a missing one.
bool EnhancedButton::Halt(UITweener* tween) const {
    if (!tween) {
        Log::Error(Format("[name:{0}]:NULL into tweener", GetObject().Name()), this);
        return false;
    }
    tween->SetEnabled(false);
    // Release skips a disabled tween only at a factor of 0, so without this a halted part would be
    // played back at the next release.
    tween->SetTweenFactor(0);
    return true;
}

void EnhancedButton::UpdateScale() {
    CompleteRestValues();  // it may be asked before it has ever been shown
    for (size_t i = scaleTweener.size(); i-- > 0;)
        if (Halt(scaleTweener[i])) scaleTweener[i]->SetValue(startScale[i]);
    for (size_t i = colorTweener.size(); i-- > 0;)
        if (Halt(colorTweener[i])) RestoreColor(i);
}

// A release may come without a press, as when an untouched button is disabled; Release then leaves
// the resting parts alone.
void EnhancedButton::OnPress(bool pressed) {
    for (TweenScale* tween : scaleTweener | std::views::reverse) {
        if (!tween) continue;
        if (pressed) tween->PlayForward();
        else Release(*tween);
    }
    for (TweenColor* tween : colorTweener | std::views::reverse) {
        if (!tween) continue;
        if (!pressed) {
            Release(*tween);
            continue;
        }
        tween->PlayForward();
        // The swapped material stays on through the way back, until the finished tween calls
        // RestoreColor.
        tween->SetMaterial(Materials::Swap(tween->GetMaterial(), SpriteMode::Normal, settings.Mode));
    }
    if (pressed && !settings.PressSound.empty()) AudioController::Play(settings.PressSound);
    OnTap(pressed);
}

// Scale tweens come first, then colour tweens. Missing ones stay in the list as null, so a caller
// has to check each pointer.
std::vector<UITweener*> EnhancedButton::GetTweenerList() const {
    std::vector<UITweener*> tweens;
    for (TweenScale* tween : scaleTweener) tweens.push_back(tween);
    for (TweenColor* tween : colorTweener) tweens.push_back(tween);
    return tweens;
}
