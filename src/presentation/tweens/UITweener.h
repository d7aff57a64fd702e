#pragma once

#include "engine/anim/Curve.h"
#include "presentation/tweens/EventDelegate.h"

namespace AnimationOrTween {
enum class Direction { Reverse = -1, Toggle = 0, Forward = 1 };
}

// The timing of a tween; derived classes turn its factor into a property of their object. It plays while it is
// enabled, so one that is to wait for Play is authored with "enabled": false.
class UITweener : public Component {
    OBJECT(UITweener, Component)
public:
    enum class Method { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut };
    enum class Style { Once, Loop, PingPong };

    // The one whose callbacks are running. A tween that finishes meanwhile notifies nobody.
    static inline Ref<UITweener> current;

    Method method = Method::Linear;
    Style style = Style::Once;
    Curve animationCurve;  // after the method; without keys it changes nothing
    bool ignoreTimeScale = true;
    float delay = 0;
    float cycleDelay = 0;  // how long a ping-pong rests at its start
    float duration = 1;
    bool steeperCurves = false;
    int tweenGroup = 0;  // Begin takes only those of group 0
    EventDelegate::List onFinished;
    Ref<SceneObject> eventReceiver;
    std::string callWhenFinished;

    // Negative while it runs backwards.
    float AmountPerDelta() const;
    AnimationOrTween::Direction GetDirection() const;
    float TweenFactor() const { return factor; }
    void SetTweenFactor(float value) { factor = Clamp01(value); }

    // From where it stands, with a first step at once.
    void Play(bool forward = true);
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Toggle();
    // The beginning and the end of its present direction.
    void ResetToBeginning() { JumpTo(reversed ? 1 : 0); }
    void ResetToEnd() { JumpTo(reversed ? 0 : 1); }
    void Sample(float at, bool isFinished);

    void SetOnFinished(EventDelegate callback) { onFinished.Set(std::move(callback)); }
    void AddOnFinished(EventDelegate callback) { onFinished.Add(std::move(callback)); }
    void RemoveOnFinished(const EventDelegate& callback);

    virtual void SetStartToCurrentValue() {}
    virtual void SetEndToCurrentValue() {}

    // The object's tween of that class, or a new one, about to play forward once. Its method, delay and callbacks
    // stay as they were.
    template <std::derived_from<UITweener> T> static T& Begin(SceneObject& object, float duration) {
        T* tween = FindUngrouped<T>(object);
        if (!tween) tween = &object.AddComponent<T>();
        tween->Rewind(duration);
        return *tween;
    }

    void OnStart() override { Step(); }
    void OnLateFrame() override { Step(); }
    void OnDisable() override { startTime.reset(); }

protected:
    virtual void OnUpdate(float eased, bool isFinished) = 0;
    // For the factories: what takes no time is over before they return.
    void EndIfInstant();

    template <class T> static T* FindUngrouped(const SceneObject& object) {
        for (Component* part : object.Components())
            if (T* tween = dynamic_cast<T*>(part); tween && tween->tweenGroup == 0) return tween;
        return nullptr;
    }

private:
    void Rewind(float newDuration);
    void JumpTo(float at);
    void Step();
    void TurnAtEnds(double now);
    void Finish();
    void Notify();
    void CallReceiver();

    std::optional<double> startTime;  // when the factor begins to move; fixed by the first step
    float factor = 0;
    bool reversed = false;
    EventDelegate::List notifying;
};
ENUM(UITweener::Method, Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut)
ENUM(UITweener::Style, Once, Loop, PingPong)
