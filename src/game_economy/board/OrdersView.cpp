/*
 * Shows a building's orders as pictures and looks after the one driver in front of it.
 * FollowDriver has to come first: it stores the building and the kind that CreateDriver needs, and
 * adopts a driver who already exists. Whether he may be seen depends on isDriverAway together with
 * the derived class's MayDriverStay. RemoveDriverView takes away his view but keeps the entity,
 * and ShowDriver clears the flag and makes the view again.
 */
#include "game_economy/board/OrdersView.h"

#include "camera/GameCamera.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "entities/characters/EntityNPC.h"
#include "game_economy/board/BoardTaskView.h"
#include "presentation/effects/Effects.h"
#include "state/entities/ComponentAnimatorData.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/EntityView.h"
#include "state/entities/PlayerEntities.h"

FIELDS(OrdersView, tasks, driver)

void OrdersView::ShowOrders(const std::vector<SharedOrder>& orders, int64_t dueUntil) {
    // The pictures set the range: with 9 pictures and 4 orders, the last 5 are switched off, and
    // orders beyond the pictures aren't shown.
    for (size_t i = 0; i < tasks.size(); ++i) {
        BoardTaskView* picture = tasks[i];
        if (!picture) continue;
        const QuestInfo* order = i < orders.size() ? orders[i].get() : nullptr;
        const bool isShown = order && !order->Tasks.empty() &&
                             (order->State == QuestState::Active || order->State == QuestState::Complete);
        picture->GetObject().SetActive(isShown);
        // With a dueUntil of 0, an order whose time is 500 doesn't look ready, even if Ready()
        // says yes.
        if (isShown) picture->SetReady(order->time <= dueUntil && order->Ready());
    }
}

// The driver

EntityData* OrdersView::DriverData() const { return driverKind; }
EntityBase* OrdersView::Driver() const { return shownDriver; }

Vector3 OrdersView::GetDriverPosition() const { return GetObject().Position() + Vector3(0, 0, 4); }

void OrdersView::FollowDriver(EntityBase& building) {
    driversBuilding = &building;
    driverKind = EntityDatabase::Instance()[driver];
    if (!driverKind) return;
    if (EntityBase* found = building.Controller()->GetEntity(driverKind)) Adopt(*found);
    // Subscribed even if no driver was found, as CreateDriver may make one later.
    EntityBase::OnEntityDestroy.Add<&OrdersView::RemoveDriver>(this);
}

void OrdersView::Adopt(EntityBase& entity) {
    shownDriver = &entity;
    entity.OnThisVisibilityConfirm.AddOnce<&OrdersView::MayBeSeen>(this);
}

void OrdersView::RemoveDriver(EntityBase& entity, bool) {
    if (&entity != shownDriver) return;
    entity.OnThisVisibilityConfirm.Remove<&OrdersView::MayBeSeen>(this);
    // With this empty, the next CreateDriver makes a new driver.
    shownDriver = nullptr;
}

// After a load he gets his view later than the building.
void OrdersView::RemoveDriverView() {
    // Set before the early return, so that MayBeSeen also refuses a view that comes later.
    isDriverAway = true;
    if (!shownDriver || !shownDriver->ViewObject()) return;
    Effects::Play(shownDriver->Position());
    shownDriver->ViewObjectDestroy();
}

bool OrdersView::ShowDriver() {
    // Cleared before the view is made, since MayBeSeen refuses as long as it is set. The caller
    // makes sure that there is a driver.
    isDriverAway = false;
    shownDriver->SetViewObjectWorldPosition(GetDriverPosition());
    return shownDriver->ViewObjectCreate();
}

void OrdersView::CreateDriver() {
    if (!shownDriver && driverKind && driversBuilding)
        if (EntityBase* made = EntityBase::Create(driverKind, {}, 0, driversBuilding->Controller())) Adopt(*made);
    // Without a view there is neither greeting nor effect.
    if (!shownDriver || !ShowDriver()) return;
    if (auto* person = dynamic_cast<EntityNPC*>(shownDriver.Get())) person->PlayHello();
    Effects::Play(shownDriver->Position());
}

ComponentAnimatorData* OrdersView::PresentDriver() {
    auto* animations = shownDriver ? shownDriver->GetData<ComponentAnimatorData>() : nullptr;
    // The animations are looked up first, so a driver who can't play a scene is neither moved nor
    // shown.
    if (!animations || !ShowDriver()) return nullptr;
    if (auto* person = dynamic_cast<EntityNPC*>(shownDriver.Get())) person->StopMoving();
    if (GameCamera* camera = GameCamera::Instance()) {
        camera->Show(shownDriver->Position());
        camera->Zoom(GameCamera::ZoomLevel::Close);
    }
    return animations;
}
