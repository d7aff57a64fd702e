#pragma once

#include "engine/scene/Component.h"

class TweenScaleMulti;

// Pops an object in whenever it is shown: small, too large, at rest.
class PopOnEnable : public Component {
    OBJECT(PopOnEnable, Component)
public:
    Ref<SceneObject> TransformTarget;  // else its own object

    // See Pop, which tells what is scaled. Null without a target or sizes.
    static TweenScaleMulti* DoScaling(SceneObject* target);
    static TweenScaleMulti* DoScaling(SceneObject* target, float time, std::span<const Vector2> sizes);

    void OnEnable() override { DoScaling(&Target()); }

protected:
    SceneObject& Target();
};
