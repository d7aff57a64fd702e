/*
 * Drives a townUnit through a cycle of legs and pauses. RandomMove() orders a leg, Watch() stops
 * it when it gets stuck, and OnStop() sets the timer for the next one through MoveIn(). While a
 * window, a drag or a hidden view holds it, RandomMove() returns without a new timer, so the
 * handler that ends the hold has to call MoveIn() to start the cycle again. Init() may run many
 * times on one view, with a new owner each time.
 */
#include "town/life/WalkableUnit.h"

#include "core/collections/ExList.h"
#include "core/geometry/ExVectors.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/construction/EntityBuilder.h"
#include "state/entities/EntityData.h"
#include "town/units/Unit.h"
#include "ui/windows/ITargetedWindow.h"
#include "ui/windows/WindowBase.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(WalkableUnit, townUnit, warpOnInit, stopOnClick, home, homeRange, cooldownCheckPosition, tolerance,
       delayFirstCall)

static constexpr float FirstPause = 1, PauseAfterWindow = 4;

void WalkableUnit::Init(EntityBase* entity, EntityData&) {
    if (!entity) return;
    if (!townUnit) return Log::Error("A walker needs its townUnit", this);
    ForgetOwner();
    owner = entity;
    // A building site only waits to be placed: it gets no timer here and none of the listeners
    // below.
    if (auto* site = dynamic_cast<EntityBuilder*>(entity)) return site->OnPlaced.AddOnce<&WalkableUnit::OnPlaced>(this);

    // AddOnce, since Init() for an earlier owner may have hooked these already.
    WindowBase::OnOpened.AddOnce<&WalkableUnit::OnOpenEntityWindow>(this);
    WindowBase::OnClosed.AddOnce<&WalkableUnit::OnCloseWindow>(this);
    Map::OnDragStart.AddOnce<&WalkableUnit::OnDragStart>(this);
    Map::OnDragFinalize.AddOnce<&WalkableUnit::OnDragFinalize>(this);
    townUnit->OnStop.AddOnce<&WalkableUnit::OnStop>(this);
    WarpIfAsked();
    if (stopOnClick) map = entity->GetData<ComponentMapObjectData>();
    if (map) map->OnSelectFirst.Add<&WalkableUnit::StopOnClick>(this);
    MoveIn(FirstPause);
}

// A pooled view has had others before.
void WalkableUnit::ForgetOwner() {
    // The click listener sits on the owner's data, not on this view, so it has to come off before
    // the owner changes.
    if (map) std::exchange(map, nullptr)->OnSelectFirst.Remove<&WalkableUnit::StopOnClick>(this);
    IsMoving = IsTarget = false;
    holder = nullptr;
    watch.Stop();
}

bool WalkableUnit::IsOwnersView() const {
    return owner && owner->ViewGameObject() && GetObject().IsChildOf(*owner->ViewGameObject());
}

// Hiding it has ended its pause.
void WalkableUnit::OnEnable() {
    if (IsOwnersView() && !dynamic_cast<EntityBuilder*>(owner.Get())) MoveIn(FirstPause);
}

const WalkTargets::UnitPoints* WalkableUnit::GetUnitPoints() const {
    return owner ? WalkTargets::GetUnitPoints(&owner->GetEntityData()) : nullptr;
}

std::optional<Vector3> WalkableUnit::RandomPoint(bool checkArea) const {
    // A home outranks the walk points, and checkArea has no say there.
    if (home) return home->Position() + ExVectors::RandomXZ({homeRange, 0, homeRange}, -1, 1);
    const WalkTargets::UnitPoints* entry = GetUnitPoints();
    if (entry && !entry->points.empty()) return checkArea ? entry->GetRandomAvailiablePoint() : entry->GetRandomPoint();
    Log::Error("Its kind has no walk points", this);
    return {};
}

void WalkableUnit::WarpIfAsked() {
    if (auto point = warpOnInit ? RandomPoint(true) : std::nullopt) Warp(*point);
}

void WalkableUnit::MoveIn(float seconds) {
    // At most one timer is pending: the latest call replaces the pause that was running.
    nextMove.Stop();
    nextMove = CallTimeout([this] { RandomMove(); }, seconds);
}

void WalkableUnit::RandomMove() {
    auto point = IsTarget || !IsOwnersView() || IsOwner(Map::DraggedObject()) ? std::nullopt : RandomPoint(true);
    if (!point) return;
    // The end of a walk that this one replaces is none of its own.
    IsMoving = false;
    nextMove.Stop();
    IsMoving = townUnit->Move(*point);
    // A refused way is tried again a second later, with a new point.
    if (IsMoving) StartRoutine(watch, Watch());
    else MoveIn(FirstPause);
}

Routine WalkableUnit::Watch() {
    // With the defaults the first check comes after 7 seconds, which gives it time to get away,
    // and the others follow 2 seconds apart.
    co_await Seconds(cooldownCheckPosition + delayFirstCall);
    for (; IsMoving; co_await Seconds(cooldownCheckPosition)) CheckPosition();
}

void WalkableUnit::CheckPosition() {
    if (!IsMoving) return;
    Vector3 position = GetObject().LocalPosition();
    // At the default tolerance, 0.05 moved since the last check counts as stuck and 0.2 doesn't.
    // Stop() should end in OnStop(), which sets the next pause.
    if (glm::distance(std::exchange(lastPositionMark, position), position) < tolerance) townUnit->Stop();
}

void WalkableUnit::OnStop(Unit&) {
    // Only the stop of a leg under way counts; a further one while it stands doesn't restart the
    // pause.
    if (!std::exchange(IsMoving, false)) return;
    watch.Stop();
    MoveIn(Random::Range(townUnit->WaitMin, townUnit->WaitMax));
}

bool WalkableUnit::StopOnClick(bool isCurrentPlayer) {
    if (IsOwnersView()) townUnit->Stop();
    return !isCurrentPlayer;
}

bool WalkableUnit::IsOwner(const IMapObject* object) const {
    return object && owner && &object->GetSceneObject() == owner->ViewGameObject();
}

// It is carried along, and a way would lead it back to where its home was.
void WalkableUnit::OnDragStart(IMapObject& object) {
    if (IsOwner(&object)) townUnit->Stop();
}

void WalkableUnit::OnDragFinalize(IMapObject* object) {
    if (IsOwner(object)) MoveIn(FirstPause);
}

bool WalkableUnit::IsOwnersWindow(const WindowBase& window) const {
    auto* targeted = dynamic_cast<const ITargetedWindow*>(&window);
    return owner && targeted && ExList::First(targeted->GetTargets()) == owner;
}

void WalkableUnit::OnOpenEntityWindow(WindowBase& window) {
    if (!IsOwnersWindow(window)) return;
    holder = &window;
    // Set before Stop(): the pause that OnStop() begins then ends in a RandomMove() that does
    // nothing.
    IsTarget = true;
    townUnit->Stop();
}

// A window may have let go of its target by now.
void WalkableUnit::OnCloseWindow(WindowBase& window) {
    if (!IsTarget || (holder != &window && !IsOwnersWindow(window))) return;
    IsTarget = false;
    holder = nullptr;
    // This replaces any pause still left from the stop at opening.
    MoveIn(PauseAfterWindow);
}

void WalkableUnit::OnPlaced() {
    WarpIfAsked();
    townUnit->Stop();
}
