#include "side_features/delivery/MultiDeliveryViewController.h"

#include "core/Messages.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/repair/ComponentRepairableData.h"
#include "presentation/effects/EffectsImplementation.h"
#include "quests/orders/Tasks.h"
#include "side_features/delivery/BoxViewController.h"
#include "side_features/delivery/DeliveryTransportViewController.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "side_features/delivery/MultiDeliveryController.h"
#include "ui/requests/GUIController.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(MultiDeliveryViewController, boxes, vehicle, progressTitleTag, transportComeInTag, boxPackedTag, fillBoxesTag,
       fillNewBoxTag, usePuffOnInstantComplete, _effectName)

static constexpr float SendDelay = 1;

void MultiDeliveryViewController::Init(EntityBase* entity, EntityData&) {
    if (owner || !(owner = dynamic_cast<EntityMultiDelivery*>(entity))) return;
    map = owner->GetData<ComponentMapObjectData>();
    if (map) map->OnSelectSecond.Add<&MultiDeliveryViewController::OnTap>(this);
    repairable = owner->GetData<ComponentRepairableData>();
    if (IsBroken()) {
        HideBoxes();
        ComponentRepairable::OnRepaired.Add<&MultiDeliveryViewController::OnRepaired>(this);
    }

    using Controller = MultiDeliveryController;
    Tasks::OnGlobalQuestComplete.Add<&MultiDeliveryViewController::OnOrderComplete>(this);
    Controller::OnAllRequestComplete.Add<&MultiDeliveryViewController::OnAllRequestComplete>(this);
    Controller::OnGenerate.Add<&MultiDeliveryViewController::OnGenerate>(this);
    Controller::OnRequestComplete.Add<&MultiDeliveryViewController::OnRequestChanged>(this);
    Controller::OnDropRequest.Add<&MultiDeliveryViewController::OnRequestChanged>(this);
    Controller::OnRewardGet.Add<&MultiDeliveryViewController::OnRewardGet>(this);
    Controller::OnTimerFinished.Add<&MultiDeliveryViewController::OnTimerFinished>(this);
    Controller::OnInstantComplete.Add<&MultiDeliveryViewController::OnInstantComplete>(this);
    vehicle->OnReturn.Add<&MultiDeliveryViewController::OnTransportReturn>(this);

    InitBox(*owner);
    // One that isn't repaired has no transport yet: it comes with the repair.
    if (IsBroken()) return;
    if (owner->IsWaitRequests()) vehicle->PutInPark(false);
    else vehicle->Summon(true, owner->SecondsTillArrival());
}

const std::vector<SharedOrder>* MultiDeliveryViewController::Requests() const {
    return owner ? &owner->Requests : nullptr;
}

bool MultiDeliveryViewController::IsMine(const EntityBase& entity) const { return &entity == owner; }
bool MultiDeliveryViewController::IsBroken() const { return repairable && repairable->NeedsRepair(); }

// The boxes

size_t MultiDeliveryViewController::BoxesInUse() {
    if (owner->Requests.size() > boxes.size() && !std::exchange(toldOfTooManySlots, true))
        Log::Error(Format("{0} has {1} orders and {2} boxes", owner->LogName(), owner->Requests.size(), boxes.size()),
                   this);
    return std::min(owner->Requests.size(), boxes.size());
}

BoxViewController* MultiDeliveryViewController::BoxOf(const SharedOrder& order) const {
    const size_t slot = size_t(std::ranges::find(owner->Requests, order) - owner->Requests.begin());
    return order && slot < owner->Requests.size() && slot < boxes.size() ? boxes[slot].Get() : nullptr;
}

void MultiDeliveryViewController::HideBoxes() {
    for (BoxViewController* box : boxes) box->Hide();
}

static bool CanBeFilled(const SharedOrder& order) {
    return order->IsComplete() ||
           (order->IsValid() && std::ranges::any_of(order->Tasks, [](const Item& task) { return bool(task); }));
}

// Each such order once. A slot for which there is none that can be filled stays empty, or nothing would ever leave.
void MultiDeliveryViewController::ReplaceUnfillable() {
    isReplacing = true;
    Finally end([&] { isReplacing = false; });
    auto isUnfillable = [&](size_t slot) { return owner->Requests[slot] && !CanBeFilled(owner->Requests[slot]); };
    for (size_t i = 0; i < owner->Requests.size(); ++i) {
        if (!isUnfillable(i)) continue;
        MultiDeliveryController::GenerateRequests(*owner, int(i));
        if (!isUnfillable(i)) continue;
        owner->Requests[i] = nullptr;
        Delay::Call({this, [this] { MultiDeliveryController::CheckState(*owner); }});
    }
}

void MultiDeliveryViewController::InitBox(EntityMultiDelivery& entity) {
    if (!IsMine(entity) || isReplacing) return;
    ReplaceUnfillable();
    for (size_t i = 0; i < BoxesInUse(); ++i) {
        const SharedOrder order = owner->Requests[i];
        if (!order) continue;
        SceneObject* box = &boxes[i]->GetObject();
        boxes[i]->Init(order->Tasks, order->Rewards, {this, [this, order, box] { OnBoxTap(order, *box); }});
    }
    Delay::Call({this, [this] { CheckState(); }});
}

void MultiDeliveryViewController::CheckState() {
    using State = BoxViewController::State;
    if (IsBroken()) return HideBoxes();
    if (vehicle->IsMoving() || owner->IsTimerInProgress()) {
        for (BoxViewController* box : boxes) box->Set(State::HasReward, false);
        return;
    }
    const State all = owner->IsWaitReward() ? State::HasReward : State::Empty;
    for (size_t i = 0; i < BoxesInUse(); ++i) {
        const SharedOrder& order = owner->Requests[i];
        if (order) boxes[i]->Set(order->IsComplete() ? State::HasReward : all);
        else boxes[i]->Set(all, false);
    }
}

// What happens to the building

void MultiDeliveryViewController::OnTimerFinished(EntityMultiDelivery& entity) {
    if (IsMine(entity)) CheckState();
}

void MultiDeliveryViewController::OnRequestChanged(EntityMultiDelivery& entity, const SharedOrder& order) {
    BoxViewController* box = IsMine(entity) && order->IsComplete() ? BoxOf(order) : nullptr;
    if (box) box->Set(BoxViewController::State::HasReward);
}

void MultiDeliveryViewController::OnOrderComplete(Tasks&, const SharedOrder& order) {
    if (BoxViewController* box = owner ? BoxOf(order) : nullptr) box->Set(BoxViewController::State::HasCargo, false);
}

void MultiDeliveryViewController::OnRewardGet(EntityMultiDelivery& entity, const SharedOrder&) {
    if (!IsMine(entity)) return;
    vehicle->UnLoad();
    CheckState();
}

void MultiDeliveryViewController::OnAllRequestComplete(EntityMultiDelivery& entity) {
    if (!IsMine(entity)) return;
    auto send = [this] {
        vehicle->Send(owner->SecondsTillArrival());
        HideBoxes();
    };
    Delay::CallIn({this, send}, SendDelay);
}

void MultiDeliveryViewController::OnInstantComplete(EntityMultiDelivery& entity) {
    if (!IsMine(entity)) return;
    vehicle->PutInPark(true);
    if (usePuffOnInstantComplete) EffectsImplementation::SpawnEffect(vehicle->GetObject().Position(), _effectName);
}

// In the next frame, when the building has got its first orders.
void MultiDeliveryViewController::OnRepaired(EntityBase& entity) {
    if (!IsMine(entity)) return;
    HideBoxes();
    auto summon = [this] {
        const SharedOrder first = owner->Requests.empty() ? nullptr : owner->Requests.front();
        vehicle->Summon(first && first->IsComplete(), 0);
    };
    Delay::Call({this, summon});
}

void MultiDeliveryViewController::OnTransportReturn() {
    MultiDeliveryController::TransportInPark(*owner);
    CheckState();
}

// Taps

void MultiDeliveryViewController::OnBoxTap(const SharedOrder& order, SceneObject& box) {
    if (!owner->IsWaitRequests()) return OnTap(Player::IsCurrent(owner->GetPlayer()));
    if (order->IsComplete()) TellToFill(boxPackedTag);
    else MultiDeliveryController::CompleteRequest(*owner, order, &box);
}

void MultiDeliveryViewController::OnTap(bool isOwner) {
    if (!isOwner) return;
    if (vehicle->IsMoving() && owner->SecondsTillArrival() == 0) {
        Messages::Show(transportComeInTag);
    } else if (owner->IsAllRequestsComplete() && (owner->InstantReward() || owner->SecondsTillArrival() == 0)) {
        const std::vector<SharedOrder> orders = owner->Requests;
        for (size_t i = 0; i < orders.size(); ++i)
            MultiDeliveryController::GetReward(*owner, orders[i], i < boxes.size() ? &boxes[i]->GetObject() : nullptr);
    } else if (owner->IsTimerInProgress()) {
        ShowProgress();
    } else if (owner->IsWaitRequests()) {
        TellToFill(fillBoxesTag);
    }
}

void MultiDeliveryViewController::TellToFill(const StringLocale& usual) const {
    Messages::Show(owner->IsTimerFinished() ? fillNewBoxTag : usual);
}

void MultiDeliveryViewController::ShowProgress() {
    auto speedUp = [this] { MultiDeliveryController::SpeedUp(*owner, {this, [this] { vehicle->SpeedUp(); }}); };
    GUIController::ShowProgress(owner->ViewGameObject(), owner->arriveTime, owner->Timeout(), progressTitleTag.Text(),
                                {this, speedUp});
}
