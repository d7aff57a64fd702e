/*
 * Chooses among a vehicle's four pictures: front or back by whether the way leads down the screen,
 * and mirrored or not. TurnToward settles both, so OnMove calls it before it picks a clip. OnStop
 * relies on the IsDown that was left by then.
 */
#include "town/units/UnitAppearance2DCar.h"

#include "engine/anim/Animator.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"

FIELDS(UnitAppearance2DCar, AnimFwdMove, AnimBackMove, AnimFwdIdle, AnimBackIdle, IsDown)

void UnitAppearance2DCar::OnWake() {
    if (Camera* camera = Camera::Main()) Up = camera->GetObject().Up();
    UnitAppearance2D::OnWake();
}

void UnitAppearance2DCar::TurnToward(Vector3 target) {
    constexpr float least = 0.001f;
    Vector3 way = target - GetObject().Position();
    float x = glm::dot(way, Right), y = glm::dot(way, Up);
    if (std::abs(x) < least && std::abs(y) < least) return;
    IsDown = y < 0;
    // Down to the right (x 1, y -1) is mirrored; up to the right (1, 1) isn't.
    SetReverted(IsDown == (x > 0));
}

void UnitAppearance2DCar::TriggerState(int32_t hash, bool forced) {
    if (Animator) Animator->SetSpeed(1);
    UnitAppearance2D::TriggerState(hash, forced);
}

void UnitAppearance2DCar::OnMove(Vector3 position, float speed) {
    if (!IsAnimatorReady()) return;
    // A step of 0.025 at speed 3 gives 0.025 * 60 / 3, half the clip's pace.
    Animator->SetSpeed(std::min(1.f, glm::distance(position, GetObject().Position()) * 60 / (speed > 0 ? speed : 3)));
    TurnToward(position);
    Animator->Play((IsDown ? AnimFwdMove : AnimBackMove).Hash());
}

void UnitAppearance2DCar::OnStop() {
    if (!IsAnimatorReady()) return;
    Animator->SetSpeed(1);
    Animator->Play((IsDown ? AnimFwdIdle : AnimBackIdle).Hash());
}
