#include "presentation/tweens/Tweener.h"

#include "engine/object/Fields.h"

FIELDS(Tweener)
METHODS(Tweener, PlayForward, PlayReverse, ResetToBeginning, SetToFinished, Stop)

void Tweener::ResetToBeginning() {
    direction = false;
    Stop();
}

void Tweener::SetToFinished() {
    direction = true;
    Stop();
}

void Tweener::Stop() { StopAllRoutines(); }

void Tweener::Play(bool forward) {
    direction = forward;
    if (Done()) StartRoutine(run, TweenRoutine());
}

Routine Tweener::TweenRoutine() {
    const RoutineHandle self = run;
    co_await EndOfFrame();
    while (!(direction ? TweenForward() : TweenReverse())) co_await NextFrame();
    if (!self) co_return;  // whoever got the last value has stopped it
    run = {};              // so that the callback can start the next run
    onFinished(direction);
}
