#pragma once

#include "presentation/tweens/StageTween.h"

// Passes through its stages once.
class TweenScaleMulti : public StageTween {
    OBJECT(TweenScaleMulti, StageTween)
public:
    // The stages are multiples of the base scale. Null when there are none.
    static TweenScaleMulti* Begin(SceneObject& object, float duration, Vector3 baseScale, ScaleStages scale);
};
