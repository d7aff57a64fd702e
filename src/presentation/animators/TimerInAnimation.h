#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Text;
}

// A countdown that only acts one: a clip starts it, and it runs, also below zero, while its window is open.
class TimerInAnimation : public Component {
    OBJECT(TimerInAnimation, Component)
public:
    void StartTimer() { StartRoutine(countdown, CountDown()); }

private:
    Routine CountDown();

    Ref<Text> timeText;
    float fullTime = 180;
    RoutineHandle countdown;
};
