/*
 * Counts a shown value towards a target and draws each step as a bar fraction and a caption. Set
 * stores the target, then jumps to it or starts CountToTarget, which draws through the virtual
 * SetValue. Stopping a count leaves valueCurrent where it is, so the next one goes on from there.
 * A target set while disabled waits for OnEnable.
 */
#include "ui/bars/UIValueSlider.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Text.h"
#include "ui/bars/CounterNumber.h"
#include "ui/bars/Slider.h"

FIELDS(UIValueSlider, Slider, Count, timeout, durationMultiplier, usePatterns, normalMode, fullMode, shortForm,
       minShort, groupDigits)

static constexpr double RoundSeconds = 0.015, ArrivalDistance = 0.05;

void UIValueSlider::Set(double value, bool instant) {
    StopCounting();
    SetTargetValue(value);
    if (instant) SetValue(valueCurrent = value);
    else if (IsActiveAndEnabled()) StartRoutine(CountToTarget());
    else forceUpdateOnEnable = true;
}

void UIValueSlider::Set(double value, double maximum, bool instant) {
    maxValue = maximum;
    Set(value, instant);
}

void UIValueSlider::Init(double value) {
    StopCounting();
    // The target is written directly here, so an override of SetTargetValue has no say in it.
    valueTarget = valueCurrent = value;
    SetValue(value);
}

void UIValueSlider::SetMax(double max) {
    maxValue = max;
    SetValue(valueCurrent);
}

void UIValueSlider::SetColor(Color color) {
    if (Count) Count->SetColor(color);
}

void UIValueSlider::SetActiveCount(bool active) {
    if (Count) Count->GetObject().SetActive(active);
}

void UIValueSlider::StopCounting() {
    StopAllRoutines();
    isUpdating = false;
}

void UIValueSlider::AnimationFinish() {
    StopCounting();
    OnAnimationFinish();
}

float UIValueSlider::AnimationDurationByCount(double change) const {
    // With a maximum of 100, a change of 50 takes 0.15 + 0.5 * 0.35 = 0.325 seconds, and a change
    // of 100 or more takes 0.5.
    if (maxValue > 0) return 0.15f + float(std::min(1.0, change / maxValue)) * 0.35f;
    return change < 1000 ? 0.15f : change < 10000 ? 0.25f : 0.5f;
}

// A count never goes below 0, so neither does its way.
double UIValueSlider::WayLeft() const { return std::abs(std::max(valueTarget, 0.0) - std::max(valueCurrent, 0.0)); }

// Listeners and drawing may stop this count and begin another; it then ends at its next wait.
Routine UIValueSlider::CountToTarget() {
    const double start = valueCurrent;
    const double duration = AnimationDurationByCount(std::abs(valueTarget - start)) * durationMultiplier;
    // Set before the waits, so that a count hidden during its timeout still reports its end.
    isUpdating = true;
    co_await EndOfFrame();
    if (timeout > 0) co_await Seconds(timeout);

    for (double progress = 0;;) {
        // Without a positive duration the first step is also the last, which avoids a division by
        // zero.
        progress = duration > 0 ? std::min(1.0, progress + Clock::Delta() / duration) : 1;
        valueCurrent = std::max(0.0, start + (valueTarget - start) * progress);
        if (progress >= 1 || WayLeft() < ArrivalDistance) break;
        // The way is drawn in whole numbers; a target with a fraction shows it only in the last
        // drawing.
        SetValue(std::nearbyint(valueCurrent));
        co_await Seconds(RoundSeconds);
    }
    valueCurrent = std::max(0.0, valueTarget);
    AnimationFinish();
    // Reads valueCurrent again, as a listener may have set another value during AnimationFinish.
    SetValue(valueCurrent);
}

void UIValueSlider::SetValue(double value) {
    if (Slider) Slider->SetValue(maxValue > 0 ? float(value / maxValue) : 1);
    if (Count) Count->SetText(Caption(value));
}

const std::string& UIValueSlider::Caption(double value) {
    auto put = [&](std::string_view placeholder, double number) {
        // Each search starts from the front again, so an inserted number must not contain the
        // placeholder, or this would not end.
        for (size_t at; (at = caption.find(placeholder)) != std::string::npos;)
            caption.replace(at, placeholder.size(),
                            CounterNumber(number, shortForm && number >= minShort, groupDigits));
    };
    if (maxValue <= 0) caption = "{0}";
    else if (!usePatterns) caption = "{0}/{1}";
    else caption = value >= maxValue ? fullMode : normalMode;
    put("{0}", value);
    put("{1}", maxValue);
    return caption;
}

void UIValueSlider::OnEnable() {
    // The flag is cleared in both cases, because a new count draws the bar as well.
    const bool stale = std::exchange(forceUpdateOnEnable, false);
    if (WayLeft() > 0) {
        StopCounting();
        StartRoutine(CountToTarget());
    } else if (stale) {
        SetValue(valueCurrent);
    }
}

void UIValueSlider::OnDisable() {
    // A count that has no way to go may still owe a new maximum its drawing.
    forceUpdateOnEnable |= isUpdating;
    // The flag above has to be taken first, since AnimationFinish clears isUpdating. The value
    // stays short of its target, and OnEnable counts the rest.
    if (isUpdating || WayLeft() > 0.5) AnimationFinish();
}
