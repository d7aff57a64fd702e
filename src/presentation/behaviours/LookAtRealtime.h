#pragma once

#include "engine/scene/Component.h"

// Points its object at a target and stretches it along z until it reaches there.
class LookAtRealtime : public Component {
    OBJECT(LookAtRealtime, Component)
public:
    Ref<SceneObject> Target;

    void OnFrame() override;
};
