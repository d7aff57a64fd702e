#include "town/units/Unit.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Random.h"
#include "town/units/UnitAppearance.h"

FIELDS(Unit, Speed)

bool Unit::MoveAround(const UnitPath& path) {
    Stop();
    if (!IsActiveAndEnabled()) return false;
    StartRoutine(moving, Wander(path));
    return true;
}

void Unit::Stop() {
    SetUsedPoint(nullptr);
    if (auto* appearance = GetComponent<UnitAppearance>(); moving.Stop() && appearance) appearance->OnStop();
}

void Unit::SetUsedPoint(UnitPathPosition* point) {
    if (usedPoint) --usedPoint->Users;
    usedPoint = point;
    if (usedPoint) ++usedPoint->Users;
}

Routine Unit::Wander(UnitPath path) {
    // Its owner may still put it somewhere else in this frame.
    co_await NextFrame();
    Ref<UnitAppearance> appearance = GetComponent<UnitAppearance>();
    for (SetUsedPoint(path.GetNearest(GetObject().Position())); usedPoint;) {
        co_await Seconds(Random::Range(usedPoint->Wait.Left, usedPoint->Wait.Right));
        SetUsedPoint(usedPoint ? path.GetNext(*usedPoint) : nullptr);
        if (!usedPoint) break;

        // Kept from the waypoint, which may be moved meanwhile.
        Vector3 offset = usedPoint->GetRandomPoint() - usedPoint->Center();
        if (appearance) appearance->OnMove(usedPoint->Center() + offset);
        while (usedPoint && MoveStep(usedPoint->Center() + offset)) co_await NextFrame();
        if (appearance) appearance->OnStop();
    }
}

bool Unit::MoveStep(Vector3 destination) {
    Vector3 from = GetObject().Position();
    float left = glm::distance(from, destination), step = Speed * Clock::Delta();
    GetObject().SetPosition(left <= step ? destination : glm::mix(from, destination, step / left));
    return left > step;
}
