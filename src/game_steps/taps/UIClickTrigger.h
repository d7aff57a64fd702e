#pragma once

#include "engine/ui/PointerEvent.h"

// Tells of the taps on its object, beside whatever else they do there. It hears of them first, since a button may hide
// itself; as a handler it only makes the object one that can be tapped.
class UIClickTrigger : public Component, public IClickHandler {
    OBJECT(UIClickTrigger, Component)
public:
    Event<> OnClick;

    void OnPointerClick(PointerEvent&) override {}
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnAnyClick(const SceneObject& clicked);
};
