/*
 * Shows a delivery building's orders, its driver and its vehicle, and lets the player collect the
 * pay. Init ties it to one building and listens to events that concern others too, so the handlers
 * compare the building first. A completed request sends the vehicle on a trip; once it is back, a
 * tap runs Collect, which hands out the rewards and fills the emptied slots again. The building's
 * arriveTime and the vehicle's own movement run side by side, and a tap needs both to be over.
 */
#include "game_economy/desk/DeskOrderViewController.h"

#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "economy/boosters/VIP.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "entities/repair/ComponentRepairableData.h"
#include "game_economy/desk/OrderRewards.h"
#include "game_economy/desk/SleighViewController.h"
#include "side_features/delivery/DeliveryTransportViewController.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "side_features/delivery/MultiDeliveryController.h"
#include "state/entities/ComponentAnimatorData.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(DeskOrderViewController, animator, adsEffects, vehicle, shipBusyTextTag)

static constexpr int64_t TripSeconds = 10;

void DeskOrderViewController::Init(EntityBase* entity, EntityData&) {
    // For an entity of another kind owner stays null and nothing is subscribed.
    owner = dynamic_cast<EntityMultiDelivery*>(entity);
    if (!owner) return;
    if (auto* map = owner->GetData<ComponentMapObjectData>())
        map->OnSelectSecond.Add<&DeskOrderViewController::OnTap>(this);
    PlayerItems::Current()->ItemsUpdatedEvent.Add<&DeskOrderViewController::Refresh>(this);
    if (owner->GetData<ComponentRepairableData>())
        ComponentRepairable::OnRepaired.Add<&DeskOrderViewController::OnRepaired>(this);

    using Controller = MultiDeliveryController;
    Controller::OnGenerate.Add<&DeskOrderViewController::OnBuildingChanged>(this);
    Controller::OnRefreshRequest.Add<&DeskOrderViewController::OnBuildingChanged>(this);
    Controller::OnRequestComplete.Add<&DeskOrderViewController::OnQuestComplete>(this);
    Controller::OnDropRequest.Add<&DeskOrderViewController::OnDropped>(this);
    Controller::OnRewardGet.Add<&DeskOrderViewController::OnCollected>(this);
    Controller::OnGetAdsBonus.Add<&DeskOrderViewController::PlayAdsEffect>(this);
    // The driver follows the load: he appears when the vehicle is unloaded and goes when it is
    // loaded.
    vehicle->OnUnload.Add<&DeskOrderViewController::CreateDriver>(this);
    vehicle->OnLoad.Add<&DeskOrderViewController::RemoveDriverView>(this);
    vehicle->OnReturn.Add<&DeskOrderViewController::OnReturn>(this);
    Refresh();
    Clocks::OnSetBack.AddOnce<&DeskOrderViewController::BoundTrip>(this);
    // Also done once now, for an arrival time that the building already had.
    BoundTrip();

    FollowDriver(*owner);
    // No requests are waited for, so there is pay to collect: the vehicle is put in park with it,
    // and no driver is shown.
    const bool isPayWaiting = !owner->IsWaitAnyRequests();
    vehicle->PutInPark(isPayWaiting);
    if (isPayWaiting) RemoveDriverView();
}

bool DeskOrderViewController::IsBroken() const {
    const auto* repair = owner->GetData<ComponentRepairableData>();
    return repair && repair->NeedsRepair();
}

// The owner is checked first, as IsBroken uses it without asking.
bool DeskOrderViewController::MayDriverStay() const { return owner && owner->IsWaitAnyRequests() && !IsBroken(); }

// What the building tells

void DeskOrderViewController::Refresh() {
    if (owner) ShowOrders(owner->Requests, Clocks::Time());
}

void DeskOrderViewController::OnBuildingChanged(EntityBase& changed) {
    if (&changed == owner) Refresh();
}

// A ruined desk has no driver, and nothing else would bring him before the first pay.
void DeskOrderViewController::OnRepaired(EntityBase& repaired) {
    if (&repaired != owner) return;
    Refresh();
    CreateDriver();
}

void DeskOrderViewController::OnDropped(EntityMultiDelivery& building, const SharedOrder&) {
    if (&building == owner) Refresh();
}

void DeskOrderViewController::OnQuestComplete(EntityMultiDelivery& building, const SharedOrder&) {
    if (&building != owner) return;
    Refresh();
    SendVehicle(TripSeconds);
}

void DeskOrderViewController::OnCollected(EntityMultiDelivery& building, const SharedOrder&) {
    // Unloading brings the driver back, through the OnUnload subscription made in Init.
    if (&building == owner) vehicle->UnLoad();
}

void DeskOrderViewController::PlayAdsEffect(EntityMultiDelivery& building) {
    if (&building != owner) return;
    ComponentAnimatorData* driversAnimations = PresentDriver();
    // Without a driver to animate, the other animators and the trip are left out as well.
    if (!driversAnimations) return;
    driversAnimations->SetTrigger(adsEffects);
    for (Animator* other : animator)
        if (other) other->SetTrigger(adsEffects);
    vehicle->PutInPark(true);
    SendVehicle(TripSeconds);
}

// It also counts as returned when it is put there to be loaded.
void DeskOrderViewController::OnReturn() {
    // With requests still being waited for, a return means nothing to the building and is not
    // passed on.
    if (owner && !owner->IsWaitAnyRequests()) MultiDeliveryController::TransportInPark(*owner);
}

void DeskOrderViewController::SendVehicle(int64_t seconds) {
    // Set before the vehicle is sent, so that whatever Send sets off already finds the building's
    // timer running.
    owner->arriveTime = Clocks::Time() + seconds;
    vehicle->Send(seconds);
}

// Or nothing could be collected, and no letter sent, until a clock that was set back has caught up.
void DeskOrderViewController::BoundTrip() {
    if (owner) owner->arriveTime = Clocks::Bounded(owner->arriveTime, TripSeconds);
}

// Collecting

// The building's window hears the same tap, and would open if nothing were left to collect by then.
void DeskOrderViewController::OnTap(bool isOwner) {
    if (!isOwner || owner->IsWaitAnyRequests()) return;
    // Pay that is still on its way can't be collected; the player is told so instead.
    if (owner->IsTimerInProgress() || vehicle->IsMoving()) return SoaringText::ShowTag(shipBusyTextTag.tag);
    Delay::Call({this, [this] { Collect(); }});
}

void DeskOrderViewController::Collect() {
    // Owner and size are asked again in each round, because handing out a reward or making a
    // request may change them.
    for (int slot = 0; owner && slot < std::ssize(owner->Requests); ++slot) {
        // A copy of the shared pointer keeps the order alive for the restoring below, even when
        // its slot is emptied.
        const SharedOrder order = owner->Requests[size_t(slot)];
        if (!order || !order->IsComplete()) continue;
        // What doesn't fit is refused, and stays as it was promised.
        const std::vector<QuestReward> promised = order->Rewards;
        if (VIP::BoosterIsUnlocked(BoosterType::DoubleBoardReward)) DoubleRewards(*order);
        {
            // Runs at the end of this block, also after an exception. Without it a refused reward
            // of 10, doubled to 20, would become 40 at the next try.
            Finally restore([&] { order->Rewards = promised; });
            MultiDeliveryController::GetReward(*owner, order, SleighViewController::SleighObject());
        }
        // A slot that still holds an order was refused, and keeps it for another tap. A new
        // request is made just for a slot that has become empty.
        if (!owner || slot >= std::ssize(owner->Requests) || owner->Requests[size_t(slot)]) continue;
        owner->DroppedRequests = 0;  // here the slots are never all empty, which would end the longer waits
        MultiDeliveryController::GenerateRequests(*owner, slot);
    }
}
