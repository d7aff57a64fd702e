/*
 * Tests how a vehicle made of flat pictures chooses its view while it drives. LookOf turns the
 * state of the scene into words such as "down left" and checks on the way that the picture faces
 * the camera; LooksWhile gathers the changes of that look during a trip. The tests compare these
 * lists for a vehicle sent along a curve, a steered one and one that is turned by hand, and the
 * last test checks the wheels of a lorry.
 */
#include "town/vehicles/FlatVehicle.h"
#include "engine/anim/Animator.h"
#include "engine/scene/Templates.h"
#include "support/GameTest.h"
#include "town/vehicles/VehicleViewController.h"

namespace {

using testing::ElementsAre;

struct FlatVehicleTest : GameTest {
    // Where the picture that is shown drives to on the screen.
    std::string LookOf(SceneObject& cart) {
        SceneObject& facing = *cart.FindChild("chassis/body/facing");
        EXPECT_LT(glm::distance(facing.Forward(), camera.Forward()), 1e-3);
        EXPECT_LT(glm::distance(facing.Up(), camera.Up()), 1e-3);
        // The mirrored picture is made by a negative scale in x, so its sign tells the side.
        bool front = facing.FindChild("front")->IsActive(), mirrored = facing.WorldScale().x < 0;
        EXPECT_NE(front, facing.FindChild("back")->IsActive());
        EXPECT_NEAR(std::abs(glm::dot(cart.FindChild("shadow")->Up(), mirrored ? AxisForward : AxisRight)), 1, 1e-3);
        // The plain front drives down left and the plain back up right; mirroring swaps the side
        // of either.
        return std::string(front ? "down " : "up ") + (front == mirrored ? "right" : "left");
    }
    static bool Drives(SceneObject& cart) {
        int32_t state = cart.GetComponentBelow<Animator>()->CurrentState().shortNameHash;
        return state == NameHash("drive_front") || state == NameHash("drive_back");
    }
    // Every look, if only of one frame.
    std::vector<std::string> LooksWhile(SceneObject& cart, const std::function<bool()>& goesOn) {
        std::vector<std::string> looks;
        // Equal looks in a row become one entry, and a view that flickers for a single frame still
        // shows up. The limit of 3000 frames ends a trip that never finishes.
        for (int frame = 0; frame < 3000 && goesOn(); ++frame, Frames())
            if (looks.empty() || looks.back() != LookOf(cart)) looks.push_back(LookOf(cart));
        return looks;
    }

    // Members are initialised in this order, so the camera is there before the sample, and the
    // sample before the two vehicles that are looked up in it.
    SceneObject& camera = Build(R"({"use": "preview/Camera"})");
    SceneObject& sample = *Templates::Instantiate("vehicles/Sample");
    SceneObject &sent = *sample.FindChild("sent"), &steered = *sample.FindChild("steered");
};

TEST_F(FlatVehicleTest, OnACurveItShowsTheViewOfEachLegAndParksAsItCameIn) {
    auto& vehicle = *sent.GetComponent<Vehicle>();
    Frames();
    EXPECT_EQ(LookOf(sent), "down left");
    ASSERT_TRUE(RunUntil([&] { return !vehicle.Available(); }));
    EXPECT_THAT(LooksWhile(sent, [&] { return !vehicle.Available(); }),
                ElementsAre("up right", "down right", "up left", "down left"));
    RunFor(0.6);
    EXPECT_FALSE(Drives(sent));

    // The leap to the far end, which a hurried vehicle makes, is no heading.
    RunFor(1.2);
    EXPECT_TRUE(Drives(sent));
    vehicle.SpeedUp(-1);
    Frames();
    // Only the two legs that remain may be seen; a look taken from the leap would add an entry.
    EXPECT_THAT(LooksWhile(sent, [&] { return !vehicle.Available(); }), ElementsAre("up left", "down left"));

    RunFor(2);
    EXPECT_EQ(AllocationsIn([&] { Frames(20); }), 0u);
}

TEST_F(FlatVehicleTest, SteeredItKeepsItsViewWhileItBacksAndDrivesOnBetweenSteps) {
    auto& vehicle = *steered.GetComponent<VehicleViewController>();
    auto trip = [&] {
        EXPECT_TRUE(RunUntil([&] { return vehicle.IsMove(); }));
        return LooksWhile(steered, [&] { return vehicle.IsMove(); });
    };
    EXPECT_THAT(trip(), ElementsAre("up right", "down right", "up right"));
    // The second trip begins with the look that the first one ended with, until there is a new
    // heading.
    EXPECT_THAT(trip(), ElementsAre("up right", "up left", "down left"));
    RunFor(2);
    // A frame of 1/240 second is shorter than a steering step of 0.01, so some frames have no
    // step, and the driving animation must go on through them.
    for (int frame = 0; frame < 30; ++frame, Frames(1, 1.0 / 240)) ASSERT_TRUE(Drives(steered));
}

TEST_F(FlatVehicleTest, OneThatTurnsItselfIsLeftToItAndDoesNotFlickerBetweenTwoViews) {
    sent.GetComponent<FlatVehicle>()->turnsAlongPath = false;
    for (int frame = 0; frame < 200; ++frame) {
        // The heading jumps by two degrees in every frame, from 134 to 136 and back, and the same
        // view has to be kept throughout.
        sent.SetEuler({20, frame % 2 ? 134 : 136, 10});
        Frames();
        ASSERT_EQ(LookOf(sent), "down right");
    }
}

TEST_F(FlatVehicleTest, TheWheelsThatAreSeenTurnAsTheSteeredOnesDoAndStayRound) {
    SceneObject& lorry = *Templates::Instantiate("delivery/Lorry");
    const SceneObject& seen = *lorry.FindChild("frame/chassis/mount/left/leftWheel");
    lorry.SetEuler({0, 130, 0});
    // A steering of 20 degrees is shown in full, but one of -80 only as -32.
    for (auto [steered, shown] : {std::pair(20.f, 20.f), {-80.f, -32.f}}) {
        lorry.FindChild("steeredLeft")->SetEuler({0, 130 + steered, 0});
        Frames();
        // DeltaAngle brings the angle into the signed range, since -32 degrees may also be read as
        // 328.
        EXPECT_NEAR(DeltaAngle(0, ToEuler(seen.LocalRotation()).y), shown, 0.5f);
    }
}

}
