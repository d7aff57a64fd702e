/*
 * Keeps neighbours under one parent apart by moving their listed parts. Each late frame goes a
 * fraction of the way towards the offset that WantedShift finds.
 */
#include "economy/producers/HerdSpacing.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(HerdSpacing, room, shifted)

static constexpr float StepAsideRate = 4, SameSpot = 0.01f;
// On the ground, and from left to right on the screen.
static const Vector3 Sideways = glm::normalize(Vector3(1, 0, -1));

Vector3 HerdSpacing::WantedShift() const {
    const SceneObject& self = GetObject();
    if (!self.Parent()) return Vector3(0);
    Vector3 push{0};
    for (const SceneObject* other : self.Parent()->Children()) {
        if (other == &self || !other->IsActiveInScene() || !other->GetComponent<HerdSpacing>()) continue;
        const Vector3 apart = (self.Position() - other->Position()) * Vector3(1, 0, 1);
        const float distance = glm::length(apart);
        if (distance >= room) continue;
        // At nearly the same spot there is no direction to divide out, so the ids send the two
        // opposite ways.
        const Vector3 away = distance > SameSpot ? apart / distance : self.Id() < other->Id() ? Sideways : -Sideways;
        // Each side takes half: with room 2 and distance 1.2, both move 0.4.
        push += away * ((room - distance) / 2);
    }
    return self.ToLocal(self.Position() + push);
}

void HerdSpacing::OnLateFrame() {
    // Capped at 1, so a long frame can't overshoot.
    const Vector3 step = (WantedShift() - shift) * std::min(Clock::Delta() * StepAsideRate, 1.f);
    shift += step;
    for (SceneObject* part : shifted)
        if (part) part->SetLocalPosition(part->LocalPosition() + step);
}
