/*
 * Takes a vehicle through a round: load, drive out, wait out of sight, drive in, unload. Send only
 * sets the cargo and queues the return; the end of the loading animation starts the drive, and the
 * end of each path moves the round on. The flags isSummoned and isSpeedUp remember a wish that
 * can't be met yet, such as a return asked for on the way out, until OnBack clears them.
 */
#include "side_features/delivery/DeliveryTransportViewController.h"

#include "core/time/Delay.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "presentation/switching/ModeSwitcher.h"
#include "town/vehicles/VehicleController.h"
#include "town/vehicles/VehiclePath.h"
#include "town/vehicles/VehicleViewController.h"
#include "ui_widgets/switches/AnimatorEventReciever.h"

FIELDS(DeliveryTransportViewController, UnloadOnReturn, WarpOnSend, _cargoSwitcher, eventReciever, finishLoading,
       finishUnloading, _vehicle, pathOut, pathIn)

void DeliveryTransportViewController::OnEnable() {
    // Emptied before the listening begins, so that an event raised by this step isn't taken for a
    // finished unloading.
    UnLoad();
    heard.To<&DeliveryTransportViewController::OnAnimationEvent>(eventReciever->onEvent);
    heard.To<&DeliveryTransportViewController::OnPathStart>(VehicleController::OnStart);
    heard.To<&DeliveryTransportViewController::OnPathFinished>(VehicleController::OnFinished);
}

void DeliveryTransportViewController::OnDisable() { heard.Stop(); }

DeliveryTransportViewController::CargoState DeliveryTransportViewController::Cargo() const {
    // A negative mode of the switcher counts as Empty.
    return CargoState(std::max(0, _cargoSwitcher->Mode()));
}

// Shown at once: a cargo that is set and taken off in one frame would otherwise never be unloaded.
void DeliveryTransportViewController::SetCargo(CargoState value) {
    _cargoSwitcher->SetMode(value);
    if (auto* animator = eventReciever->GetObject().GetComponent<Animator>()) animator->Update(0);
}

bool DeliveryTransportViewController::IsMoving() { return _vehicle && _vehicle->IsMove(); }

// Out

void DeliveryTransportViewController::Send(int64_t seconds) {
    SetCargo(CargoState::Cargo);
    if (WarpOnSend) VehicleController::Warp(*_vehicle, pathOut);
    // The drive home is part of the time: of 600 seconds with a way in of 20, it waits 580. If the
    // way in takes as long as the whole time or longer, it waits 1 second.
    const int wait = pathIn->TimeForRoute < seconds ? TruncateTo(double(seconds - pathIn->TimeForRoute)) : 1;
    Delay::CallInQueueLate({this, [this] { SummonBack(); }}, this, wait, Delay::Conditions());
}

void DeliveryTransportViewController::OnAnimationEvent(const std::string& name) {
    if (name == finishLoading) {
        OnLoad();
        // A vehicle that is already under way isn't started a second time.
        if (!IsMoving()) VehicleController::StartPath(*_vehicle, pathOut);
    } else if (name == finishUnloading) {
        OnUnload();
        OnReturn();
    }
}

void DeliveryTransportViewController::OnPathStart(VehicleViewController& vehicle, VehiclePath*) {
    if (&vehicle == _vehicle) isParking = false;
}

void DeliveryTransportViewController::OnPathFinished(VehicleViewController& vehicle, VehiclePath* path) {
    // These events come for every vehicle, so others are passed over.
    if (&vehicle != _vehicle) return;
    if (path == pathOut) OnAway();
    else if (path == pathIn) OnBack();
}

void DeliveryTransportViewController::OnAway() {
    SetCargo(CargoState::Reward);
    // It may be put into its park before the call comes.
    auto comeBack = [this] {
        if (isSummoned) SummonBack();
    };
    if (isSummoned) Delay::Call({this, comeBack});
}

// Back

void DeliveryTransportViewController::Summon(bool cargo, int seconds) {
    isParking = false;
    // With 60 seconds and a way in of 20, it is put at the start of the way in now and sets off
    // after 40. If the way takes at least as long as the time given, it sets off at once.
    if (pathIn->TimeForRoute >= seconds) return SummonNow(cargo);
    VehicleController::Warp(*_vehicle, pathIn);
    Delay::CallInQueueLate({this, [this, cargo] { SummonNow(cargo); }}, this, seconds - int(pathIn->TimeForRoute),
                           Delay::Conditions());
}

void DeliveryTransportViewController::SummonBack() {
    isSummoned = true;
    // While it still drives out only the flag is set, and OnAway calls this again at the end of
    // the way.
    if (!IsMoving()) SummonNow(true);
}

void DeliveryTransportViewController::SummonNow(bool cargo) {
    isParking = false;
    SetCargo(cargo ? CargoState::Reward : CargoState::Empty);
    VehicleController::Warp(*_vehicle, pathIn);
    VehicleController::StartPath(*_vehicle, pathIn);
    // A speed-up asked for on the way out thus holds for the way back as well.
    if (isSpeedUp) VehicleController::SpeedUp(*_vehicle);
}

void DeliveryTransportViewController::SpeedUp() {
    isSpeedUp = isSummoned = true;
    VehicleController::SpeedUp(*_vehicle);
    // The return that Send queued would otherwise come on top of this one.
    Delay::RemoveQueue(this);
    // In its park it has yet to load and leave, so the flag alone is set and OnAway brings it back
    // later.
    if (!isParking) SummonBack();
    isParking = false;
}

void DeliveryTransportViewController::PutInPark(bool cargo) {
    isParking = true;
    // OnAway puts the rewards on it, and must come before OnBack, which looks at the cargo. The
    // call that OnAway may queue then finds isSummoned cleared.
    if (cargo) OnAway();
    OnBack();
    VehicleController::Warp(*_vehicle, pathOut);
}

void DeliveryTransportViewController::OnBack() {
    isSpeedUp = isSummoned = false;
    isParking = true;
    if (Cargo() == CargoState::Empty) OnReturn();
    // With rewards on it, OnReturn follows only when the unloading animation has ended.
    if (UnloadOnReturn) UnLoad();
    else OnReturn();
}
