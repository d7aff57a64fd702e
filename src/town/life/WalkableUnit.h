#pragma once

#include "state/entities/IEntityView.h"
#include "town/life/WalkTargets.h"

class ComponentMapObjectData;
class IMapObject;
class Unit;
class WindowBase;

// In an entity's view: lets it stroll between the WalkTargets of its kind, or around its home. It stands while a window
// is open on the entity or the player carries that, and gives up a way on which it is stuck.
class WalkableUnit : public Component, public IEntityView {
    OBJECT(WalkableUnit, Component)
public:
    bool IsMoving = false;  // a leg was ordered, and has not stopped
    bool IsTarget = false;  // of a window

    void Init(EntityBase* entity, EntityData& kind) override;

    // None for one that strolls between its kind's points.
    SceneObject* Home() const { return home; }
    const WalkTargets::UnitPoints* GetUnitPoints() const;
    // None, and an error, for a kind without points.
    std::optional<Vector3> RandomPoint(bool checkArea) const;
    void Warp(Vector3 point) { GetObject().SetPosition(point); }
    void RandomMove();
    void CheckPosition();

    void OnEnable() override;

private:
    bool IsOwnersView() const;
    void ForgetOwner();
    void WarpIfAsked();
    void MoveIn(float seconds);
    Routine Watch();
    bool IsOwner(const IMapObject* object) const;
    bool IsOwnersWindow(const WindowBase& window) const;

    bool StopOnClick(bool isCurrentPlayer);
    void OnOpenEntityWindow(WindowBase& window);
    void OnCloseWindow(WindowBase& window);
    void OnDragStart(IMapObject& object);
    void OnDragFinalize(IMapObject* object);
    void OnStop(Unit& stopped);
    void OnPlaced();

    Ref<Unit> townUnit;
    bool warpOnInit = false, stopOnClick = false;
    Ref<SceneObject> home;  // a part of the view that doesn't walk along
    float homeRange = 1;    // half the side of the square around it
    // Seconds between two checks, and more before a leg's first. Less way than the tolerance between two is stuck.
    uint8_t cooldownCheckPosition = 2, delayFirstCall = 5;
    float tolerance = 0.1f;

    Ref<EntityBase> owner;
    Ref<ComponentMapObjectData> map;
    Ref<WindowBase> holder;
    Vector3 lastPositionMark;
    RoutineHandle nextMove, watch;
};
