#pragma once

#include "presentation/tweens/StageTween.h"

// Squashes and stretches through its stages again and again.
class TweenScaleDisney : public StageTween {
    OBJECT(TweenScaleDisney, StageTween)
public:
    // The stages are multiples of the base scale.
    static void Begin(SceneObject& object, float duration, Vector3 baseScale, ScaleStages scale);
    // The pass that is under way is the last.
    static void Stop(SceneObject& object);
};
