/*
 * Moves one icon at a time around a remembered resting pose. Begin stores that pose, Step sets
 * position or scale from it and the progress, and End writes it back. As each step starts from the
 * stored pose and not from the current one, no error adds up over the frames.
 */
#include "entities/producers/TableMotion.h"

#include "core/geometry/ExVectors.h"

namespace {

constexpr float ShakeReach = 0.01f, JumpSpeed = 1.1f, PulseGrowth = 0.1f;
constexpr Vector3 JumpKeys[] = {{0, 0, 0}, {0, 0, 0}, {0, 0.1f, 0}, {0, 0.12f, 0}, {0, 0.09f, 0}, {0, 0, 0}, {0, 0, 0}};
constexpr Vector3 SquashKeys[] = {{1, 1, 1},         {1.05f, 0.95f, 1}, {0.95f, 1.05f, 1}, {0.99f, 1.01f, 1},
                                  {1, 1, 1},         {0.99f, 1.01f, 1}, {0.95f, 1.05f, 1}, {0.93f, 1.1f, 1},
                                  {1.08f, 0.92f, 1}, {1, 1, 1}};

}

void TableMotion::Begin(AnimationType newType, SceneObject& icon) {
    // Ends a running move before the new pose is read; the same icon would else be remembered in
    // mid-move.
    End();
    type = newType;
    moved = &icon;
    position = icon.LocalPosition();
    scale = icon.LocalScale();
    progress = 0;
    if (type == AnimationType::Shaking)
        for (Vector3& key : shakeKeys) key = ExVectors::RandomXY(Vector3(1), -ShakeReach, ShakeReach);
}

bool TableMotion::Step(float seconds) {
    if (!moved || progress >= 1) return End(), false;
    // Rises from 0 to 1 at half the progress and falls back to 0, so shaking and pulsing start and
    // end at rest. A pulse is largest at 1.1 times the scale.
    float swell = std::sin(progress * std::numbers::pi_v<float>);
    if (type == AnimationType::Shaking) {
        moved->SetLocalPosition(position + ExVectors::Lerp(shakeKeys, progress) * swell);
    } else if (type == AnimationType::Jumping) {
        moved->SetLocalPosition(position + ExVectors::Lerp(JumpKeys, progress));
        moved->SetLocalScale(scale * ExVectors::Lerp(SquashKeys, progress));
    } else {
        moved->SetLocalScale(scale * (1 + swell * PulseGrowth));
    }
    // A jump lasts about 0.9 seconds, the other moves one second.
    progress += seconds * (type == AnimationType::Jumping ? JumpSpeed : 1);
    return true;
}

void TableMotion::End() {
    // Clearing the reference first makes further calls do nothing, so callers needn't know whether
    // an icon is moving.
    SceneObject* icon = std::exchange(moved, nullptr);
    if (!icon) return;
    icon->SetLocalPosition(position);
    icon->SetLocalScale(scale);
}
