#pragma once

#include "engine/scene/Component.h"

// Stands in one of two frames of its window: an upright screen has room below what a wide one shows beside it.
class ScreenPlace : public Component {
    OBJECT(ScreenPlace, Component)
public:
    void OnWake() override;

private:
    void FollowScreen();

    Ref<SceneObject> wide, upright;
};
