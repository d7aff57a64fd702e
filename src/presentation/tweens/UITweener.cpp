/*
 * Advances a factor between 0 and 1 by the clock and hands the shaped result to OnUpdate. Play,
 * OnStart and OnLateFrame lead to Step, which waits out the delay, moves the factor, then
 * finishes, wraps or turns it according to the style. Sample applies the method, the optional
 * steepening and the curve, in that order.
 */
#include "presentation/tweens/UITweener.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(UITweener, method, style, animationCurve, ignoreTimeScale, delay, cycleDelay, duration, steeperCurves,
       tweenGroup, onFinished, eventReceiver, callWhenFinished)
METHODS(UITweener, Play, PlayForward, PlayReverse, Toggle, ResetToBeginning, ResetToEnd, SetStartToCurrentValue,
        SetEndToCurrentValue, TweenFactor, SetTweenFactor)

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

float Square(float value) { return value * value; }

float Bounce(float x) {
    if (x < 0.363636f) return 7.5685f * x * x;
    if (x < 0.727272f) return 7.5625f * Square(x - 0.545454f) + 0.75f;
    if (x < 0.90909f) return 7.5625f * Square(x - 0.818181f) + 0.9375f;
    return 7.5625f * Square(x - 0.9545454f) + 0.984375f;
}

float Eased(UITweener::Method method, float v) {
    using enum UITweener::Method;
    switch (method) {
    case EaseIn: return 1 - std::sin(Pi / 2 * (1 - v));
    case EaseOut: return std::sin(Pi / 2 * v);
    case EaseInOut: return v - std::sin(2 * Pi * v) / (2 * Pi);
    case BounceIn: return Bounce(v);
    case BounceOut: return 1 - Bounce(1 - v);
    default: return v;
    }
}

// Applied on top of the eased value. For EaseInOut, 0.25 gives -(1 - 0.25) * 0.5 + 0.5 = 0.125,
// while 0, 0.5 and 1 stay put.
float Steeper(UITweener::Method method, float v) {
    using enum UITweener::Method;
    switch (method) {
    case EaseIn: return Square(v);
    case EaseOut: return 1 - Square(1 - v);
    case EaseInOut: return Sign(2 * v - 1) * (1 - Square(1 - std::abs(2 * v - 1))) * 0.5f + 0.5f;
    default: return v;
    }
}

}

// Factor per second: a duration of 0.5 gives 2, or -2 in reverse. The 1000 stands in for a
// division by zero.
float UITweener::AmountPerDelta() const { return (duration > 0 ? 1 / duration : 1000) * (reversed ? -1.f : 1.f); }

AnimationOrTween::Direction UITweener::GetDirection() const {
    return reversed ? AnimationOrTween::Direction::Reverse : AnimationOrTween::Direction::Forward;
}

void UITweener::Play(bool forward) {
    reversed = !forward;
    SetEnabled(true);
    Step();
}

void UITweener::Toggle() {
    // At factor 0 it can only go forward; anywhere else the direction flips.
    reversed = factor > 0 && !reversed;
    SetEnabled(true);
}

void UITweener::Sample(float at, bool isFinished) {
    float eased = Eased(method, Clamp01(at));
    if (steeperCurves) eased = Steeper(method, eased);
    OnUpdate(animationCurve.IsEmpty() ? eased : animationCurve.Evaluate(eased), isFinished);
}

void UITweener::RemoveOnFinished(const EventDelegate& callback) {
    EventDelegate removed = callback;  // the argument may be an entry's own capture
    onFinished.Remove(removed);
    notifying.Remove(removed);
}

// OnUpdate gets the end value, but this path skips Finish, so onFinished is not run.
void UITweener::EndIfInstant() {
    if (duration > 0) return;
    Sample(1, true);
    SetEnabled(false);
}

void UITweener::Rewind(float newDuration) {
    duration = newDuration;
    startTime.reset();
    factor = 0;
    reversed = false;
    style = Style::Once;
    animationCurve = {};
    eventReceiver = nullptr;
    callWhenFinished.clear();
    SetEnabled(true);
}

void UITweener::JumpTo(float at) {
    startTime.reset();
    factor = at;
    Sample(factor, false);
}

void UITweener::Step() {
    double now = ignoreTimeScale ? Clock::RealNow() : Clock::Now();
    // OnDisable clears the start time, so the delay is waited out again after the tween is
    // re-enabled.
    if (!startTime) startTime = now + delay;
    if (now < *startTime) return;

    factor += (ignoreTimeScale ? Clock::UnscaledDelta() : Clock::Delta()) * AmountPerDelta();
    if (style == Style::Once && (duration == 0 || factor > 1 || factor < 0)) return Finish();
    // Keeps the overshoot, so the loop doesn't lose time: 1.25 becomes 0.25.
    if (style == Style::Loop && factor > 1) factor -= std::floor(factor);
    if (style == Style::PingPong) TurnAtEnds(now);
    Sample(factor, false);
}

void UITweener::TurnAtEnds(double now) {
    if (factor >= 0 && factor <= 1) return;
    reversed = !reversed;
    if (factor > 1) {
        // The overshoot is reflected: 1.25 turns into 0.75 on the way back, and below, -0.25 into
        // 0.25. With a cycle delay the factor is held at 0 instead, until Step passes the new
        // start time.
        factor = 1 - (factor - std::floor(factor));
    } else if (cycleDelay > 0) {
        factor = 0;
        startTime = now + cycleDelay;
    } else {
        factor = -factor - std::floor(-factor);
    }
}

void UITweener::Finish() {
    factor = Clamp01(factor);
    Sample(factor, true);
    // Must come before Notify, or it would switch off a tween that a callback has just played
    // again.
    if (duration == 0 || factor == (reversed ? 0 : 1)) SetEnabled(false);
    if (!current) Notify();
}

// The list is set aside while it runs, so that what a callback adds waits for the next finish.
void UITweener::Notify() {
    current = this;
    Finally release([] { current = nullptr; });
    notifying = std::exchange(onFinished, {});
    notifying.Execute(this);
    onFinished.Add(std::exchange(notifying, {}));
    if (eventReceiver && !callWhenFinished.empty()) CallReceiver();
}

void UITweener::CallReceiver() {
    // Copied because a called function may change or clear the field, as Rewind does, while the
    // loop still needs the name.
    const std::string name = callWhenFinished;
    const CallArgument tween = Ref<Object>(this);
    for (Component* part : eventReceiver->GetComponents<Component>())
        if (const MethodInfo* function = part->DynamicType().FindMethod(name); function && !part->IsDestroyed())
            CallByName(*part, name, {&tween, function->arguments ? 1u : 0u});
}
