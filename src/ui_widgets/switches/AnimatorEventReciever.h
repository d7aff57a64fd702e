#pragma once

#include "engine/scene/Component.h"

// Hands the events in the clips of its object's animator on to code.
class AnimatorEventReciever : public Component {
    OBJECT(AnimatorEventReciever, Component)
public:
    Event<const std::string&> onEvent;

    void MakeEvent(const std::string& eventName);

private:
    std::vector<Ref<AnimatorEventReciever>> passTo;  // those that hear these events too
};
