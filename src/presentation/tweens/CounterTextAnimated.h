#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Text;
}

// Counts the number in its object's text up to a new one.
class CounterTextAnimated : public Component {
    OBJECT(CounterTextAnimated, Component)
public:
    static constexpr float AnimationTime = 0.65f;

    bool round = true;  // shows large numbers shortened

    // Both end a count that is under way, and its callback is never called.
    void Set(double prevValue, double value, Callback<Text&> onAfterAnimation = {});
    void SetWithoutAnimation(int value);

private:
    Routine Count(double from, double to, Callback<Text&> onAfterAnimation);
    void Show(double number);
    Text* Label();

    Ref<Text> text;
    RoutineHandle counting;
};
