#pragma once

#include "engine/scene/Component.h"

// Steps a value once a frame, in either direction, until it arrives. Hiding the object or switching the component off
// ends a run without a word.
class Tweener : public Component {
    OBJECT(Tweener, Component)
public:
    // With the direction in which it arrived.
    Callback<bool> onFinished;

    bool Done() const { return !run; }
    // True is forward.
    bool Direction() const { return direction; }

    // A run that is under way turns around. On a hidden object nothing starts.
    virtual void PlayForward() { Play(true); }
    virtual void PlayReverse() { Play(false); }
    virtual void ResetToBeginning();
    virtual void SetToFinished();
    virtual void Stop();

    void OnDisable() override { Stop(); }

protected:
    // Both tell whether the value has arrived.
    virtual bool TweenForward() = 0;
    virtual bool TweenReverse() = 0;
    virtual void ApplyValue() = 0;

private:
    void Play(bool forward);
    Routine TweenRoutine();

    RoutineHandle run, arriving;
    bool direction = false;
};
