/*
 * Walks an animal from cell to cell within its area, with a rest after each leg. MoveStart() sends
 * the unit off and hooks OnStop(); the end of the walk starts the resting routine, which calls
 * MoveStart() again. ChangeArea() breaks into this loop and restarts it on other land.
 */
#include "town/land/EntityAreaAnimal.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "town/units/TownUnit.h"
#include "town/units/UnitAppearance.h"
#include "world/areas/Area.h"
#include "world/map/Node.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityAreaAnimal)

void EntityAreaAnimal::Init() {
    Base::Init();
    // A tap on it is meant for the land.
    if (auto* map = GetData<ComponentMapObjectData>()) map->IsClickableSet(this, false, 10);
}

void EntityAreaAnimal::OnViewEnable() {
    Base::OnViewEnable();
    unit = GetViewComponent<TownUnit>();
    MoveStart(GrazingSpeed);
}

void EntityAreaAnimal::OnViewDisable() {
    Base::OnViewDisable();
    resting.Stop();
    DisapplyOnStop();
}

void EntityAreaAnimal::MoveStart(float speed) {
    if (!unit || unit->IsMoving()) return;
    unit->Speed = speed;
    if (!ViewObject() || !GetArea()) return;
    ApplyOnStop();
    Node* next = DrawNode();
    // curNode changes only when the walk was accepted, so a cell that was refused can be drawn
    // again after the rest.
    if (next && unit->Move(next->WorldPosition())) curNode = next;
    else StartRoutine(resting, WaitAndStart());
}

Node* EntityAreaAnimal::DrawNode() const {
    std::vector<Node*> nodes = FreeNodes(*GetArea());
    // Leaving out curNode makes it go somewhere else; if that was the one free cell, the list is
    // empty and it rests.
    std::erase_if(nodes, [&](const Node* node) { return !node->Walkable() || node == curNode; });
    return ExList::GetRandom(nodes);
}

void EntityAreaAnimal::OnStop(Unit& stopped) {
    if (stopped.IsMoving()) return;
    MoveStop();
    StartRoutine(resting, WaitAndStart());
}

Routine EntityAreaAnimal::WaitAndStart() {
    co_await Seconds(15);
    const UnitAppearance* appearance = unit ? unit->Appearance() : nullptr;
    if (appearance) co_await Seconds(appearance->CurrentAnimationTimeLeft());
    MoveStart(GrazingSpeed);
}

void EntityAreaAnimal::MoveStop() {
    if (!unit || !unit->IsMoving()) return;
    resting.Stop();
    // Unhooked before Stop(), or the stop would count as an arrival and start a rest.
    DisapplyOnStop();
    unit->Stop();
}

void EntityAreaAnimal::ChangeArea(Area& newArea) {
    MoveStop();
    SetArea(&newArea);
    // MoveStop() returns early for an animal that stands, so a rest under way has to be ended
    // here.
    resting.Stop();
    MoveStart(MovingSpeed);
}

void EntityAreaAnimal::ApplyOnStop() {
    if (!std::exchange(onStopApplied, true)) unit->OnStop.Add<&EntityAreaAnimal::OnStop>(this);
}

void EntityAreaAnimal::DisapplyOnStop() {
    if (std::exchange(onStopApplied, false) && unit) unit->OnStop.Remove<&EntityAreaAnimal::OnStop>(this);
}
