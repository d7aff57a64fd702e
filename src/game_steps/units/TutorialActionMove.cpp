#include "game_steps/units/TutorialActionMove.h"

#include "engine/object/Fields.h"
#include "entities/characters/TutorialActionMoveReactor.h"
#include "state/entities/EntityBase.h"
#include "town/units/Unit.h"

FIELDS(TutorialActionMove, Target, AreaSize)
CONSTANTS(TutorialActionMove, Name)

static void ReleaseReactorOf(const Unit& unit) {
    auto* view = unit.GetObject().GetComponentAbove<EntityView>();
    if (auto* reactor = dynamic_cast<TutorialActionMoveReactor*>(view ? view->Entity() : nullptr))
        reactor->TutorialMoveEnd();
}

void TutorialActionMove::BeforeMoving(EntityBase& entity) {
    // An earlier step's walk passes into this one: its end would send the entity off on its own.
    if (Unit* unit = entity.GetViewComponentInChildren<Unit>()) unit->OnStop.Remove<&OnLedUnitStop>();
    if (auto* reactor = dynamic_cast<TutorialActionMoveReactor*>(&entity)) reactor->TutorialMoveBegin();
}

bool TutorialActionMove::SetWalking(Unit& unit) {
    bool walks = AreaSize != Vector2() ? unit.MoveAround(Target, AreaSize, true) : unit.Move(Target);
    // Not the step's own subscription, since the walk may outlast the step and its script.
    if (walks) unit.OnStop.AddOnce<&OnLedUnitStop>();
    else ReleaseReactorOf(unit);
    return walks;
}

void TutorialActionMove::OnLedUnitStop(Unit& unit) {
    if (!IsWalkOver(unit)) return;
    unit.OnStop.Remove<&OnLedUnitStop>();
    ReleaseReactorOf(unit);
}
