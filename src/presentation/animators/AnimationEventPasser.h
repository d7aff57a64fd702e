#pragma once

#include "engine/scene/Component.h"

// Hands a clip's event "SendAnimationEvent" on to code.
class AnimationEventPasser : public Component {
    OBJECT(AnimationEventPasser, Component)
public:
    bool singleUse = false;  // the listener is forgotten after one event
    Callback<> OnAnimationEvent;

    void SendAnimationEvent();
};
