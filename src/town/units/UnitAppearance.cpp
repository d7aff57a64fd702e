#include "town/units/UnitAppearance.h"

#include "camera/GroundGeometry.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"

FIELDS(UnitAppearance, animator, ScalingNode)

static constexpr float FadeSeconds = 0.15f;

Animator* UnitAppearance::GetAnimator() const { return animator; }

void UnitAppearance::OnMove(Vector3 destination) {
    TurnToward(destination);
    if (animator) animator->CrossFadeInFixedTime("Move", FadeSeconds);
}

void UnitAppearance::OnStop() {
    if (animator) animator->CrossFadeInFixedTime("Idle", FadeSeconds);
}

void UnitAppearance::TurnToward(Vector3 position) {
    Camera* camera = GroundGeometry::GetCamera();
    if (!camera || !ScalingNode) return;
    bool toTheRight = glm::dot(position - GetObject().Position(), camera->GetObject().Right()) > 0;
    Vector3 scale = ScalingNode->LocalScale();
    scale.x = std::abs(scale.x) * (toTheRight ? -1 : 1);
    ScalingNode->SetLocalScale(scale);
}
