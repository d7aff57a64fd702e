#pragma once

#include "engine/scene/Component.h"
#include "quests/orders/QuestInfo.h"
#include "state/entities/IEntityView.h"

class BoardTaskView;
class ComponentAnimatorData;

// The base of views of buildings that offer orders: a picture for each, and a driver, who stands before the building
// while its vehicle is at home. He needs free ground 4 cells to the north.
class OrdersView : public Component, public IEntityView {
    OBJECT(OrdersView, Component)
public:
    EntityData* DriverData() const;
    EntityBase* Driver() const;

    Vector3 GetDriverPosition() const;
    // Shows the driver, who is made if there is none yet.
    void CreateDriver();
    void RemoveDriverView();

protected:
    // An order that waits for a moment after this one looks as if it couldn't be filled.
    void ShowOrders(const std::vector<SharedOrder>& orders, int64_t dueUntil);

    // Finds the driver and follows his coming and going.
    void FollowDriver(EntityBase& building);
    // Beyond that he hasn't just been sent away.
    virtual bool MayDriverStay() const = 0;
    // Shown close, so that he can play a scene; none when there is nobody who could.
    ComponentAnimatorData* PresentDriver();

private:
    void Adopt(EntityBase& entity);
    // Every entity that goes.
    void RemoveDriver(EntityBase& entity, bool isClearing);
    bool MayBeSeen(EntityBase&) { return !isDriverAway && MayDriverStay(); }
    bool ShowDriver();

    std::vector<Ref<BoardTaskView>> tasks;  // in the order of the building's places
    int driver = -1;                        // the id of his kind

    Ref<EntityBase> driversBuilding;
    Ref<EntityData> driverKind;
    Ref<EntityBase> shownDriver;
    bool isDriverAway = false;
};
