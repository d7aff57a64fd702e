/*
 * Builds desk vehicles from JSON, sets them on a straight path and feeds them speed and
 * acceleration by hand, so that what they show follows from numbers in the test. Drive warps a new
 * vehicle to the path and starts it there, and each Step then makes one update. The checks read
 * what an update leaves behind: the turn of a wheel, the mode, whether dust is emitted, and which
 * sleigh the shared SleighObject names.
 */
#include "engine/draw/ParticleSystem.h"
#include "game_economy/desk/SleighViewController.h"
#include "presentation/switching/ModeSwitcher.h"
#include "support/GameTest.h"
#include "town/vehicles/VehicleController.h"
#include "town/vehicles/VehiclePath.h"

namespace {

using Modes = CarVehicleViewController::Modes;

// A car on its way along z, whose steps the test sets itself.
class DeskVehicles : public GameTest {
protected:
    // The dust loops but does not start by itself, so if it is emitted, the vehicle has switched
    // it on.
    template <class Vehicle> Vehicle& Drive(std::string_view kind) {
        auto& vehicle = Build<Vehicle>(Format(R"({
            "modeSwitcher": { "ModeObjects": [{ "ModeName": "Stay" }, { "ModeName": "Move" },
                                              { "ModeName": "Accelerate" }, { "ModeName": "Break" }] },
            "parts": [{ "is": "{0}", "_modeSwitcher": "#", "wheels": ["#wheel"], "wheelsParticles": ["#dust"],
                        "wheelSlowly": 1, "slowly": 1 }],
            "children": [{ "name": "wheel" },
                         { "name": "dust", "particleSystem": { "playAutomatically": false, "effect": { "loop": true } } }]
            })",
                                              kind));
        path = &Build<VehiclePath>(R"({ "vehiclePath": { "points": [{ "target": "#a" }, { "target": "#b" }] },
            "children": [{ "name": "a" }, { "name": "b", "position": [0, 0, 90] }] })");
        VehicleController::Warp(vehicle, path);
        VehicleController::StartPath(vehicle, path);
        return vehicle;
    }
    // Both values go in before the update. Leaving out the acceleration sets it to zero, so none
    // carries over from the step before.
    static void Step(VehicleViewController& vehicle, Vector3 speed, Vector3 acceleration = {}) {
        vehicle.SetSpeed(speed);
        vehicle.SetAcceleration(acceleration);
        vehicle.UpdatePosition(false);
    }

    // Outlives Drive because the tests warp to, start and stop the same path again; a second Drive
    // replaces it.
    Ref<VehiclePath> path;
};

TEST_F(DeskVehicles, WheelsTurnIntoTheBendAlsoInReverseButNotUnderFullPower) {
    auto& car = Drive<CarVehicleViewController>("CarVehicleViewController");
    const SceneObject& wheel = *car.GetObject().FindChild("wheel");
    struct Case {
        Vector3 speed, acceleration, expected;
    };
    // One car runs through these in order, so the third expects the second's result. Only
    // directions are compared: {2, 0, 5.5} lies about 20 degrees to the right, {2, 0, 4.5} about
    // 24.
    const Case cases[] = {
        {{0, 0, 10}, {}, {0, 0, 1}},
        {{0, 0, 10}, {0.1f, 0, 0}, {2, 0, 5.5f}},
        {{0, 0, 1}, {-0.05f, 0, 0}, {2, 0, 5.5f}},  // as strong as the way itself: they stay as they were
        {{0, 0, -10}, {0.1f, 0, 0}, {2, 0, 4.5f}},
    };
    for (const Case& each : cases) {
        Step(car, each.speed, each.acceleration);
        EXPECT_TRUE(SamePosition(wheel.Forward(), Normalized(each.expected))) << each.speed.z << each.acceleration.x;
    }
}

TEST_F(DeskVehicles, ItsLookFollowsHowItDrivesAndAWarpEndsIt) {
    auto& car = Drive<CarVehicleViewController>("CarVehicleViewController");
    const auto& dust = *car.GetObject().GetComponentBelow<ParticleSystem>();
    Step(car, {0, 0, 15}, {0, 0, 0.5f});
    EXPECT_EQ(car.Mode(), Modes::Accelerate);
    EXPECT_FALSE(dust.IsEmitting());
    Step(car, {0, 0, 16}, {0.5f, 0, 0});
    EXPECT_EQ(car.Mode(), Modes::Move) << "only what lies along its way counts";
    EXPECT_TRUE(dust.IsEmitting());
    EXPECT_EQ(AllocationsIn([&] {
                  // Speeds run from 0 to 29, the even ones without acceleration and the odd ones
                  // with it, so the state keeps changing while nothing may be allocated.
                  for (int i = 0; i < 1000; ++i) Step(car, {0, 0, float(i % 30)}, {0, 0, float(i % 2)});
              }),
              0u);

    // Gets the car moving again, so that Stay afterwards is the warp's doing.
    Step(car, {0, 0, 16});
    VehicleController::Warp(car, path);
    EXPECT_EQ(car.Mode(), Modes::Stay);
    EXPECT_FALSE(dust.IsEmitting());
    VehicleController::StartPath(car, path);
    Step(car, {0, 0, 16}, {0, 0, 1});
    car.StopPath(path);
    EXPECT_EQ(car.Mode(), Modes::Stay);
    EXPECT_FALSE(dust.IsEmitting());
}

TEST_F(DeskVehicles, ASleighNeverTurnsAndTheLastOneGivesThePay) {
    auto& first = Drive<SleighViewController>("SleighViewController");
    EXPECT_EQ(SleighViewController::SleighObject(), &first.GetObject());
    auto& sleigh = Drive<SleighViewController>("SleighViewController");
    EXPECT_EQ(SleighViewController::SleighObject(), &sleigh.GetObject());
    sleigh.SetDirection(AxisRight);
    // The speed points along x while the path leads along z, and still the sleigh must face
    // forward.
    Step(sleigh, {16, 0, 0});
    EXPECT_TRUE(SamePosition(sleigh.GetObject().Forward(), AxisForward));
    EXPECT_EQ(sleigh.Mode(), Modes::Move);
    EXPECT_FALSE(sleigh.GetObject().GetComponentBelow<ParticleSystem>()->IsEmitting());
}

}
