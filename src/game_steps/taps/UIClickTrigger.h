#pragma once

#include "engine/ui/PointerEvent.h"

// Tells of the taps on its object, beside whatever else they do there.
class UIClickTrigger : public Component, public IClickHandler {
    OBJECT(UIClickTrigger, Component)
public:
    Event<> OnClick;

    void OnPointerClick(PointerEvent&) override { OnClick(); }
};
