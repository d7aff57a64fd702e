/*
 * Blends the scales on either side of the current place in the row, keeping the object's present
 * signs. SetStages remembers the base size, which RestScale returns while the tween is enabled, so
 * a half-way scale isn't taken for the object's own.
 */
#include "presentation/tweens/StageTween.h"

#include "engine/object/Fields.h"

FIELDS(StageTween, Stages)

Vector3 StageTween::RestScale(const SceneObject& object) {
    for (Component* part : object.Components())
        if (auto* tween = dynamic_cast<StageTween*>(part); tween && tween->IsEnabled() && tween->base)
            return glm::abs(*tween->base);
    return glm::abs(object.LocalScale());
}

void StageTween::SetStartToCurrentValue() {
    if (!Stages.empty()) Stages.front() = glm::abs(GetObject().LocalScale());
}

void StageTween::SetEndToCurrentValue() {
    if (!Stages.empty()) Stages.back() = glm::abs(GetObject().LocalScale());
}

void StageTween::OnUpdate(float eased, bool) {
    // Without this, size() - 1 would wrap around.
    if (Stages.empty()) return;
    size_t last = Stages.size() - 1;
    float place = Clamp01(eased) * float(last);
    // With three stages, 0.75 gives place 1.5, halfway between stages 1 and 2. At 1 the next stage
    // is held at the last.
    auto stage = FloorTo<size_t>(place);
    Vector3 scale = LerpUnclamped(Stages[stage], Stages[std::min(stage + 1, last)], place - float(stage));
    Vector3 present = GetObject().LocalScale();
    // The sign of a zero counts too: a mirrored object may start from nothing.
    for (int axis = 0; axis < 3; ++axis) scale[axis] = std::copysign(scale[axis], present[axis]);
    GetObject().SetLocalScale(scale);
}

void StageTween::SetStages(Vector3 baseScale, ScaleStages scale) {
    base = baseScale;
    Stages.resize(scale.size());
    for (size_t i = 0; i < scale.size(); ++i) Stages[i] = scale[i] * baseScale;
}
