/*
 * Starts a staged scale that finishes after one pass, using the Once style.
 */
#include "presentation/tweens/TweenScaleMulti.h"

#include "engine/object/Fields.h"

FIELDS(TweenScaleMulti)

TweenScaleMulti* TweenScaleMulti::Begin(SceneObject& object, float duration, Vector3 baseScale, ScaleStages scale) {
    return BeginStages<TweenScaleMulti>(object, duration, baseScale, scale, Style::Once);
}
