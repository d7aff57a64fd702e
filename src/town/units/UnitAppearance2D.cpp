/*
 * Mirrors a flat picture by the sign of its x scale, according to how far the walk leads along the
 * camera's right axis.
 */
#include "town/units/UnitAppearance2D.h"

#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"

FIELDS(UnitAppearance2D)

void UnitAppearance2D::OnWake() {
    if (Camera* camera = Camera::Main()) Right = camera->GetObject().Right();
    UnitAppearance::OnWake();
}

void UnitAppearance2D::SetReverted(bool value) {
    if (value != Reverted()) GetScalingNode().SetLocalScale(GetScalingNode().LocalScale() * Vector3(-1, 1, 1));
}

void UnitAppearance2D::TurnToward(Vector3 position) {
    // After a long walk to the right (1), steps straight to the left give 0.6, 0.28, 0.024 and
    // -0.18, so the fourth turns it.
    dirSaved = Lerp(dirSaved, glm::dot(Normalized(position - GetObject().Position()), Right), 0.2f);
    if (std::abs(dirSaved) >= 0.1f) SetReverted(dirSaved > 0);
}

void UnitAppearance2D::OnMove(Vector3 position, float speed) {
    UnitAppearance::OnMove(position, speed);
    TurnToward(position);
}

void UnitAppearance2D::OnStop() {
    UnitAppearance::OnStop();
    dirSaved = 0;
}
