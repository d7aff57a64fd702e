/*
 * Starts a looping staged scale and lets it run out on request.
 */
#include "presentation/tweens/TweenScaleDisney.h"

#include "engine/object/Fields.h"

FIELDS(TweenScaleDisney)

void TweenScaleDisney::Begin(SceneObject& object, float duration, Vector3 baseScale, ScaleStages scale) {
    BeginStages<TweenScaleDisney>(object, duration, baseScale, scale, Style::Loop);
}

void TweenScaleDisney::Stop(SceneObject& object) {
    // With Once, the step that takes the factor past 1 finishes instead of wrapping.
    if (auto* tween = object.GetComponent<TweenScaleDisney>()) tween->style = Style::Once;
}
