#pragma once

#include "engine/object/Listening.h"
#include "engine/scene/Component.h"
#include "side_features/delivery/ICargoTransport.h"

class AnimatorEventReciever;
class ModeSwitcher;
class VehiclePath;
class VehicleViewController;

// Drives a delivery building's vehicle out of sight and back. It stands on the first point of its way out; its cargo's
// animations tell when it is loaded, and then it leaves, and when it is unloaded.
class DeliveryTransportViewController : public Component, public ICargoTransport {
    OBJECT(DeliveryTransportViewController, Component)
public:
    enum class CargoState : uint8_t { Empty, Cargo, Reward };

    // The loading and the unloading animation have ended.
    Event<> OnLoad, OnUnload;

    bool UnloadOnReturn = true;  // else the rewards stay on it until UnLoad
    bool WarpOnSend = false;     // to the first point of the way out

    CargoState Cargo() const;
    void SetCargo(CargoState value);
    // It stands in its park.
    bool isAvailable() { return !IsMoving() && isParking; }

    void PutInPark(bool cargo) override;
    void Summon(bool cargo, int seconds) override;
    void Send(int64_t seconds) override;
    void SpeedUp() override;
    bool IsMoving() override;
    void UnLoad() override { SetCargo(CargoState::Empty); }

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnAnimationEvent(const std::string& name);
    void OnPathStart(VehicleViewController& vehicle, VehiclePath*);
    void OnPathFinished(VehicleViewController& vehicle, VehiclePath* path);

    void SummonBack();
    void SummonNow(bool cargo);
    void OnAway();
    void OnBack();

    Ref<ModeSwitcher> _cargoSwitcher;  // has a mode for each CargoState, and plays the animations
    Ref<AnimatorEventReciever> eventReciever;
    std::string finishLoading = "finishLoading", finishUnloading = "finishUnloading";
    Ref<VehicleViewController> _vehicle;
    Ref<VehiclePath> pathOut, pathIn;

    bool isSummoned = false, isParking = false, isSpeedUp = false;
    Listening heard{this};
};
ENUM(DeliveryTransportViewController::CargoState, Empty, Cargo, Reward)
