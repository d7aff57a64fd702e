/*
 * Scales one root around a base size that is stored without signs, so the mirror lives only in the
 * sign of the root's own scale. DampFor sets how strongly later squashes deform the root, and so
 * belongs before the first of them.
 */
#include "world/objects/MapObjectScaling.h"

#include "presentation/behaviours/Billboard.h"
#include "presentation/tweens/TweenScaleDisney.h"
#include "presentation/tweens/TweenScaleMulti.h"

static constexpr float SquashSeconds = 0.3f, LoopSeconds = 2;
static constexpr float LargestUndampedSide = 3;

MapObjectScaling::MapObjectScaling(SceneObject& root, bool isFlat)
    : root(&root), baseScale(glm::abs(root.LocalScale())), isFlat(isFlat) {}

void MapObjectScaling::DampFor(Vector3 footprint) {
    // An average side of up to 3 gives 1, the full motion; a footprint of 6 by 6 gives 3 / 6 =
    // 0.5.
    animationKoef = LargestUndampedSide / std::max(LargestUndampedSide, (footprint.x + footprint.z) / 2);
}

void MapObjectScaling::Mirror(bool mirrored) {
    if (!root) return;
    root->SetLocalScale(baseScale * Vector3(mirrored ? -1 : 1, 1, 1));
    // A billboard sets the mirror anew whenever it turns to the camera.
    if (auto* billboard = root->GetComponent<Billboard>()) {
        billboard->Flip = mirrored;
        billboard->FlipWithScale = true;
    }
}

void MapObjectScaling::Rest() {
    if (!root) return;
    Vector3 scale = root->LocalScale();
    // Only the size is reset: with a base of 1, an axis at -0.8 goes to -1 and stays mirrored.
    for (int axis = 0; axis < 3; ++axis) scale[axis] = std::copysign(baseScale[axis], scale[axis]);
    root->SetLocalScale(scale);
}

void MapObjectScaling::Squash(float firstSize) {
    if (!root) return;
    // With a koef of 0.5, the stage of 1.1 by 0.8 becomes 1.05 by 0.9. The first stage isn't
    // damped, so an appearance starts at 0.2 for large objects too.
    TweenScaleMulti::Begin(
        *root, SquashSeconds, baseScale,
        {Stage(firstSize, firstSize), AnimKoef(Stage(1.1f, 0.8f)), AnimKoef(Stage(0.95f, 1.1f)), Vector3(1)});
}

void MapObjectScaling::StartDisney() {
    if (root) StartDisney(*root);
}

void MapObjectScaling::StartDisney(SceneObject& part) const {
    TweenScaleDisney::Begin(part, LoopSeconds, baseScale,
                            {{1, 1, 1}, {1.05f, 0.95f, 1.05f}, {0.95f, 1.05f, 0.95f}, {1, 1, 1}});
}

void MapObjectScaling::StopDisney() {
    if (root) StopDisney(*root);
}

void MapObjectScaling::StopDisney(SceneObject& part) { TweenScaleDisney::Stop(part); }
