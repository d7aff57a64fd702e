#pragma once

#include "presentation/tweens/EventDelegate.h"
#include "world/map/IClickable.h"

// Lets data answer a tap on any object with a collider in one of the layers of LayersManager.
class OnTapListener : public Component, public IClickable {
    OBJECT(OnTapListener, Component)
public:
    void OnTap() override { onTap.Execute(this); }

    EventDelegate::List onTap;
};
