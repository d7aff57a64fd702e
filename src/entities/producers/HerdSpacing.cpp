#include "entities/producers/HerdSpacing.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(HerdSpacing, room, shifted)

static constexpr float StepAsideRate = 4, SameSpot = 0.01f;
// An animal and its sign hide what stands this many times its room behind it.
static constexpr float HiddenDepth = 3;
// On the ground: from left to right on the screen, and into it.
static const Vector3 Sideways = glm::normalize(Vector3(1, 0, -1)), Inwards = glm::normalize(Vector3(1, 0, 1));

Vector3 HerdSpacing::WantedShift() const {
    const SceneObject& self = GetObject();
    if (!self.Parent()) return Vector3(0);
    float push = 0;
    for (const SceneObject* other : self.Parent()->Children()) {
        if (other == &self || !other->IsActiveInScene() || !other->GetComponent<HerdSpacing>()) continue;
        const Vector3 apart = self.Position() - other->Position();
        const float aside = glm::dot(apart, Sideways), behind = glm::dot(apart, Inwards) / HiddenDepth;
        const float lacking = std::sqrt(std::max(room * room - behind * behind, 0.f)) - std::abs(aside);
        const bool toRight = std::abs(aside) > SameSpot ? aside > 0 : self.Id() < other->Id();
        if (lacking > 0) push += (toRight ? lacking : -lacking) / 2;
    }
    // No farther, or it would stand in the fence.
    return self.ToLocal(self.Position() + Sideways * std::clamp(push, -room / 2, room / 2));
}

void HerdSpacing::OnLateFrame() {
    const Vector3 step = (WantedShift() - shift) * std::min(Clock::Delta() * StepAsideRate, 1.f);
    shift += step;
    for (SceneObject* part : shifted)
        if (part) part->SetLocalPosition(part->LocalPosition() + step);
}
