/*
 * Starts a tween from the object's present local scale to the given one.
 */
#include "presentation/tweens/TweenScale.h"

#include "engine/object/Fields.h"

FIELDS(TweenScale, from, to)
METHODS(TweenScale, SetCurrentValueToStart, SetCurrentValueToEnd)

TweenScale& TweenScale::Begin(SceneObject& object, float duration, Vector3 scale) {
    return BeginTowards<TweenScale>(object, duration, scale);
}
