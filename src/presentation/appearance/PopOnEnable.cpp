/*
 * Starts a pop on its target at each enable, and offers the same scaling to others through static
 * functions.
 */
#include "presentation/appearance/PopOnEnable.h"

#include "engine/object/Fields.h"
#include "presentation/appearance/Pop.h"
#include "presentation/tweens/TweenScaleMulti.h"

FIELDS(PopOnEnable, TransformTarget)

TweenScaleMulti* PopOnEnable::DoScaling(SceneObject* target) { return DoScaling(target, Pop::Time, Pop::Sizes); }

TweenScaleMulti* PopOnEnable::DoScaling(SceneObject* target, float time, std::span<const Vector2> sizes) {
    TweenScaleMulti* tween = target ? Pop(*target).Begin(time, sizes) : nullptr;
    // Goes to the first stage at once, so the object isn't seen at full size before the tween's
    // first update.
    if (tween && tween->IsEnabled()) tween->ResetToBeginning();
    return tween;
}

SceneObject& PopOnEnable::Target() {
    // Filled on first use, because a derived class may ask for it as early as OnWake.
    if (!TransformTarget) TransformTarget = &GetObject();
    return *TransformTarget;
}
