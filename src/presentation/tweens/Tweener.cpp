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
    if (!Done()) return;
    // One that is played again as it arrives, to bob for ever, keeps its routine and allocates nothing.
    if (arriving) run = arriving;
    else StartRoutine(run, TweenRoutine());
}

Routine Tweener::TweenRoutine() {
    const RoutineHandle self = run;
    do {
        co_await EndOfFrame();
        while (!(direction ? TweenForward() : TweenReverse())) co_await NextFrame();
        if (!self) co_return;               // whoever got the last value has stopped it
        arriving = std::exchange(run, {});  // so that the callback can start the next run
        onFinished(direction);
        arriving = {};
    } while (self && run);
}
