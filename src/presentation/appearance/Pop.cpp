/*
 * Chooses which object to scale and turns pairs of width and height into the stages of a scale
 * tween.
 */
#include "presentation/appearance/Pop.h"

#include "presentation/behaviours/Billboard.h"
#include "presentation/tweens/TweenScaleMulti.h"

Pop::Pop(SceneObject& target) : scaled(&target) {
    if (auto* billboard = target.IsActive() ? target.GetComponentBelow<Billboard>() : nullptr) {
        scaled = &billboard->GetObject();
        isFlat = true;
    }
}

TweenScaleMulti* Pop::Begin(float time, std::span<const Vector2> sizes) const {
    std::vector<Vector3> stages;
    // A size of 1.1 by 0.8 becomes (1.1, 0.8, 1) for a billboard and (1.1, 0.8, 1.1) otherwise.
    for (Vector2 size : sizes) stages.emplace_back(size, isFlat ? 1 : size.x);
    return TweenScaleMulti::Begin(*scaled, time, isFlat ? StageTween::RestScale(*scaled) : Vector3(1), stages);
}
