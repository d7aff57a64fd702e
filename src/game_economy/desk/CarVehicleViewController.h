#pragma once

#include "town/vehicles/VehicleViewController.h"

namespace Engine {
class Animator;
class ParticleSystem;
}
class ModeSwitcher;

// A steered vehicle with a body that swings round softly, wheels that turn into the bend, and a look for how it drives.
// Nothing here may allocate or look anything up by name: a hurrying vehicle takes 1,000 steps a second.
class CarVehicleViewController : public VehicleViewController {
    OBJECT(CarVehicleViewController, VehicleViewController)
public:
    enum class Modes : uint8_t { Stay, Move, Accelerate, Break };

    Modes Mode() const;
    void SetMode(Modes value);

    void StopPath(VehiclePath* finished) override;
    void UpdatePosition(bool force) override;

    void OnWake() override;

protected:
    void StopWheelParticles();
    void TellWhetherFast();

    float particleShow = 15;  // the speed above which the wheels raise dust
    bool isParticle = false;

private:
    void SteerWheels();
    Modes DrivingMode() const;

    std::vector<Ref<SceneObject>> wheels;  // steered ones
    std::vector<Ref<ParticleSystem>> wheelsParticles;
    Ref<ModeSwitcher> _modeSwitcher;
    float accelerateShow = 0.4f, breakShow = 0;  // how much speed a step must bring or take to show
    float slowly = 0.05f, wheelSlowly = 0.05f;   // the share of its way that a turn makes in a step
    float approxDirSpeed = -0.2f;                // 1: the body points where it moves, 0: where it is headed
    float wheelKAcceleration = 20;               // how strongly the wheels follow the acceleration
    float fastSpeed = 50;
    std::vector<Ref<Animator>> animators;  // told by that truth value whether it is fast
    std::string isFastFlag;

    std::vector<Quaternion> baseWheelAngles;  // with the vehicle as authored, its nose along z
    int32_t isFastName = 0;
};
ENUM(CarVehicleViewController::Modes, Stay, Move, Accelerate, Break)
