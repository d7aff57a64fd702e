#include "game_steps/units/TutorialActionWalk.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "town/units/Unit.h"

FIELDS(TutorialActionWalk, FirstTargetOnly, WaitForComplete)

void TutorialActionWalk::Begin() {
    waitList.clear();
    uint32_t begun = Phase();
    {
        isSendingOff = true;
        Finally end([&] { isSendingOff = false; });
        MoveTargets();
    }
    if (Phase() == begun && (!WaitForComplete || waitList.empty())) Complete();
}

void TutorialActionWalk::MoveTargets() {
    for (const Ref<EntityBase>& entity : TargetList(Targets())) {
        if (entity) BeforeMoving(*entity);
        if (entity && Move(entity->ViewGameObject()) && FirstTargetOnly) return;
    }
    for (SceneObject* object : UITargetList(UITargets()))
        if (Move(object) && FirstTargetOnly) return;
}

// It listens only afterwards: a new walk begins with the stop event of the one before.
bool TutorialActionWalk::Move(SceneObject* object) {
    Unit* unit = object ? object->GetComponentBelow<Unit>() : nullptr;
    if (!unit) return false;
    if (SetWalking(*unit)) {
        waitList.push_back(unit);
        Listen<&TutorialActionWalk::StopChecker>(unit->OnStop);
    }
    return true;
}

// A subscriber that stops the unit at the end of a leg leaves no further event to wait for.
bool TutorialActionWalk::IsWalkOver(const Unit& unit) {
    return unit.LastStop() != Unit::StopCause::LegEnded || !unit.IsMoveRoutineActive();
}

void TutorialActionWalk::StopChecker(Unit& unit) {
    if (!IsWalkOver(unit)) return;
    std::erase(waitList, &unit);
    if (!waitList.empty() || isSendingOff || !IsPlaying()) return;
    // What is left of the walk would stop one that the next step began now.
    if (unit.LastStop() == Unit::StopCause::Over) Complete();
    else CompleteDelayed(0);
}
