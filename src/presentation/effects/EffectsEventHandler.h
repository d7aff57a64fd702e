#pragma once

#include "engine/scene/Component.h"

// Lets an animation's event play an effect of the pool "particles" at an object.
class EffectsEventHandler : public Component {
    OBJECT(EffectsEventHandler, Component)
public:
    void Play(std::string_view effectName);

private:
    bool changeScale = true;
    Ref<SceneObject> scalableTransform;  // without one, its own object
};
