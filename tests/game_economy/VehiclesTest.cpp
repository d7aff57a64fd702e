/*
 * Sends vehicles along small paths and checks where they stand, which way they face and what their
 * wheels, dust and animations do on the way. The car tests share Wake, which builds a car with its
 * paths and counts its turns and returns; the other vehicles are built in their own tests. A
 * vehicle begins away, at the start of its PathIn, and has to be summoned home before it can be
 * sent. Movement comes only from simulated frames, so expected distances follow from speed and
 * time.
 */
#include "engine/anim/Animator.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/BoxCollider.h"
#include "game_economy/vehicles/Car3D.h"
#include "game_economy/vehicles/DeliveryWagon.h"
#include "game_economy/vehicles/Heli3D.h"
#include "game_economy/vehicles/Sleds.h"
#include "presentation/behaviours/BezierPath.h"
#include "support/GameTest.h"

namespace {

using testing::ElementsAre;

// Each node and the path itself end with a comma, so that pieces can be joined without counting
// them. This relies on the reader accepting a comma before a closing bracket.
std::string Path(std::string_view name, std::initializer_list<Vector3> places) {
    std::string nodes;
    for (Vector3 place : places) nodes += Format(R"({ "position": [{0}, {1}, {2}] },)", place.x, place.y, place.z);
    return Format(R"({ "name": "{0}", "parts": ["BezierPath"], "children": [{1}] },)", name, nodes);
}

// Two trips. The first goes to x = 10 and back in two parts each way, the first of them in reverse.
class CarTest : public GameTest {
protected:
    // The handlers are template arguments and can't capture anything, which is why the counters
    // are static. They are set to zero here, since they would otherwise carry over from an earlier
    // car.
    Car3D& Wake(std::string_view targets) {
        auto& car = Build<Car3D>(Format(R"({ "children": [
            { "name": "car", "parts": [{ "is": "Car3D", "PathIn": "#in", "SpeedNormal": 4, "SpeedFast": 16,
              "FrontWheels": ["#wheel"], "WheelParticles": ["#dust"], "Targets": [{0}] }], "children": [
                { "name": "axle", "rotation": [0, 90, 0], "children": [{ "name": "wheel" }] },
                { "name": "dust", "particleSystem": { "playAutomatically": false, "effect": { "loop": true } } } ] },
            {1} {2} {3} {4} {5}] })",
                                        targets, Path("in", {{10, 0, 0}, {0, 0, 0}}),
                                        Path("bay", {{0, 0, 0}, {-2, 0, 0}}), Path("out", {{-2, 0, 0}, {10, 0, 0}}),
                                        Path("back", {{10, 0, 0}, {0, 0, 0}}), Path("north", {{0, 0, 0}, {0, 0, 9}})));
        car.OnGoingBack.Add<+[] { ++turned; }>();
        car.OnReturnEvent.Add<+[] { ++home; }>();
        turned = home = 0;
        return car;
    }
    // TurningPoint counts the parts driven before the turn: East waits after its bay and out
    // parts, and back brings it home. North turns after one part and, with instantReturn, goes on
    // without being summoned.
    static constexpr std::string_view Trips =
        R"({ "Name": "East", "TurningPoint": 2, "Parts": [
            { "PathPoints": "#bay", "Backwards": true, "CustomParams": true, "CustomSpeed": 2, "NewCource": true },
            { "PathPoints": "#out" }, { "PathPoints": "#back" } ] },
           { "Name": "North", "instantReturn": true, "TurningPoint": 1, "Parts": [
            { "PathPoints": "#north" }, { "PathPoints": "#back" } ] })";
    static Vector3 PlaceOf(const Vehicle& vehicle) { return vehicle.GetObject().Position(); }

    static inline int turned = 0, home = 0;
};

TEST_F(CarTest, ItBacksOutWaitsAtItsTurningPointAndComesWhenItIsSummoned) {
    Car3D& car = Wake(Trips);
    car.Send();
    RunFor(1);
    EXPECT_EQ(PlaceOf(car), Vector3(10, 0, 0)) << "away, it can't be sent";
    car.Summon();
    EXPECT_EQ(turned, 1);
    ASSERT_TRUE(RunUntil([&] { return car.Available(); }));
    EXPECT_EQ(home, 1);
    // Summoning a car that is already home changes nothing.
    car.Summon();
    RunFor(0.5);
    EXPECT_TRUE(car.Available());

    // Turns the nose towards +x. The bay leads to -x, so only a car that really backs out keeps
    // Forward().x near 1 there.
    car.GetObject().SetEuler({0, 90, 0});
    car.Send(Vector3(1, 2, 3));
    EXPECT_FALSE(car.Available());
    ASSERT_TRUE(RunUntil([&] { return PlaceOf(car).x < -1; }));
    EXPECT_TRUE(car.isReverced());
    EXPECT_GT(car.GetObject().Forward().x, 0.99f) << "it keeps its nose ahead";
    // Far more than the trip out needs: 2 units at speed 2 and 12 at speed 4 take about 4 seconds.
    // The car must still be waiting, with no second return counted.
    RunFor(20);
    EXPECT_NEAR(PlaceOf(car).x, 10, 0.05);
    EXPECT_FALSE(car.Available());
    EXPECT_EQ(home, 1);
    // It begins anew where it stands.
    car.Summon();
    ASSERT_TRUE(RunUntil([&] { return car.Available(); }));
    EXPECT_NEAR(PlaceOf(car).x, 0, 0.05);
    EXPECT_LT(car.GetObject().Forward().x, -0.9f);
    EXPECT_EQ(home, 2);
}

TEST_F(CarTest, ATripIsFoundByItsNameInAnyCaseAndTheFirstStandsInForAnUnknownOne) {
    Car3D& car = Wake(Trips);
    // East and North part at once, one towards -x and the other towards +z, so 0.8 seconds are
    // enough to tell which was chosen.
    for (auto [name, isNorth] : {std::pair("nORTH", true), {"", false}, {"  ", false}, {"moon", false}}) {
        // Also cuts short the trip of the round before, so that each name starts from home.
        car.SummonInstant();
        car.Send(std::string_view(name));
        RunFor(0.8);
        EXPECT_EQ(PlaceOf(car).z > 0.1f, isNorth) << name;
        EXPECT_EQ(PlaceOf(car).x < -0.1f, !isNorth) << name;
    }
    car.SummonInstant();
    RunFor(1);
    EXPECT_TRUE(car.Available());
    turned = home = 0;
    car.Send("north");
    ASSERT_TRUE(RunUntil([&] { return car.Available(); })) << "it doesn't wait at its turning point";
    EXPECT_EQ(home, 1);
}

TEST_F(CarTest, HurriedItComesFromItsTurningPointEvenlyWithStraightWheelsAndItsDustSettles) {
    Car3D& car = Wake(Trips);
    SceneObject &wheel = *car.GetObject().FindChild("axle/wheel"), &dust = *car.GetObject().FindChild("dust");
    car.SummonInstant();
    EXPECT_FALSE(dust.IsActive());
    car.Send("north");
    RunFor(1);
    EXPECT_TRUE(dust.IsActive());
    // The axle is turned by 90 degrees, so the wheel's forward lies across the car and the product
    // is near 0. The margin leaves room for steering.
    EXPECT_LT(std::abs(glm::dot(wheel.Forward(), car.GetObject().Forward())), 0.3f) << "its z axis is the axle";
    car.SpeedUp(-1);
    Frames(3);
    const float from = PlaceOf(car).x;
    Frames(20);
    // At SpeedFast, 20 frames of a 60th of a second cover 16 * 20 / 60 = 5.33 units on the way
    // back from x = 10.
    EXPECT_NEAR(from - PlaceOf(car).x, 16 * 20 / 60.f, 0.9);
    EXPECT_EQ(wheel.LocalRotation(), Quaternion(1, 0, 0, 0));
    ASSERT_TRUE(RunUntil([&] { return car.Available(); }, 1));
    // The dust outlives the drive by about five seconds: it is still there after 4.8 and gone
    // after 5.2.
    RunFor(4.8);
    EXPECT_TRUE(dust.IsActive());
    RunFor(0.4);
    EXPECT_FALSE(dust.IsActive());

    car.Send();
    ASSERT_TRUE(RunUntil([&] { return PlaceOf(car).x < -0.5f; }));
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);
}

TEST_F(CarTest, ATripThatCannotBeDrivenIsOneErrorAndTheCarStaysAtHome) {
    // No trip at all, a trip without parts, and one whose turning point of 1 leaves none of its
    // single part for the way back.
    for (std::string_view trip :
         {"", R"({ "Name": "none" })", R"({ "TurningPoint": 1, "Parts": [{ "PathPoints": "#out" }] })"}) {
        Car3D& car = Wake(trip);
        EXPECT_TRUE(TookOneError("A trip needs parts")) << trip;
        car.Summon();
        EXPECT_TRUE(car.Available());
        car.Send();
        car.SpeedUp(-1);
        RunFor(1);
        EXPECT_TRUE(car.Available());
        // Home is the end of PathIn, at zero; a car that was merely waiting would stand at its
        // start, x = 10.
        EXPECT_EQ(PlaceOf(car), Vector3());
        EXPECT_EQ(car.TimeComeIn(), 0);
    }
}

TEST_F(CarTest, TheTimesLeaveOutTheLastStretch) {
    std::string way = Path("way", {{0, 0, 0}, {10, 0, 0}, {20, 0, 0}, {30, 0, 0}});
    auto& car = Build<Car3D>(Format(R"({ "children": [{0} { "parts": [{ "is": "Car3D", "PathIn": "#way",
        "Targets": [{ "Parts": [{ "PathPoints": "#way" }] }] }] }] })",
                                    way));
    // No speed is given here, so both expected times depend on the default speeds of their classes
    // as well as on the path.
    EXPECT_EQ(car.TimeComeIn(), 3);
    auto& helicopter = Build<Heli3D>(
        Format(R"({ "children": [{0} { "parts": [{ "is": "Heli3D", "PathIn": "#way", "PathOut": "#way" }] }] })", way));
    EXPECT_EQ(helicopter.TimeInWay(), 13);
}

// Makes the two inherited members public, so that the test can call them without a real flight.
struct WatchedHelicopter : Heli3D {
    using Heli3D::OnMove, Heli3D::StartPathPrepareRoutine;
};

TEST_F(CarTest, AHelicopterLeansOnlyAfterTheFirstStepsOfAFlight) {
    SceneObject& object = Build("{}");
    // Kept inactive until PathIn is set, so that the component doesn't wake up without its path.
    object.SetActive(false);
    auto& helicopter = object.AddComponent<WatchedHelicopter>();
    helicopter.PathIn = &Build<BezierPath>(R"({ "parts": ["BezierPath"], "children": [{}, {}] })");
    object.SetActive(true);
    Routine rising = helicopter.StartPathPrepareRoutine(nullptr);
    while (rising.Step()) Frames(1, 0.1);

    // Odd and even steps head 40 degrees apart, so a helicopter that may lean does so at any step.
    // The result is 1 when it is level and falls as it tilts.
    auto turn = [&](int step) {
        Vector3 ahead = FromEuler({0, step % 2 ? 20.f : 60.f, 0}) * AxisForward;
        helicopter.OnMove(object, {}, ahead * 0.1f, ahead * 1.1f, {});
        return object.Up().y;
    };
    for (int step = 1; step <= 302; ++step) ASSERT_FLOAT_EQ(turn(step), 1) << step;
    EXPECT_LT(turn(303), 0.99f);
    // Both places are the same, which marks the end of the flight. The height is left out of the
    // direction: with it, Forward().x would be 1 / sqrt(1.04), about 0.98.
    helicopter.OnMove(object, {}, {1, 0.2f, 0}, {1, 0.2f, 0}, {});
    EXPECT_FLOAT_EQ(object.Forward().x, 1) << "at its end it is level, and looks where it came to";
    const Quaternion stands = object.Rotation();
    // Without any direction to look in, it has to keep its rotation.
    helicopter.OnMove(object, {}, {}, {}, {});
    EXPECT_EQ(object.Rotation(), stands);
}

TEST_F(CarTest, ASleighChangesItsGaitOnlyWhereItsSpeedCrossesTheBorderAndLeavesItsShadowOnTheGround) {
    struct Watched : Sleds {
        using Sleds::OnMove;
    };
    Build(R"({ "use": "preview/Camera" })");
    auto& sleigh = Build<Sleds>(Format(R"({ "children": [{0}
        { "use": "vehicles/Sleigh", "sleds": { "PathIn": "#in", "SpeedNormal": 12 } }] })",
                                       Path("in", {{0, 0, 0}, {10, 6, 0}, {40, 6, 0}, {60, 0, 0}})));
    SceneObject& shadow = *sleigh.GetObject().FindChild("shadow");
    auto& body = *sleigh.GetObject().FindChild("chassis/body")->GetComponent<Animator>();
    auto& reindeer = *sleigh.GetObject().FindChild("chassis/body/facing/team/near")->GetComponent<Animator>();
    SceneObject& stardust = *sleigh.GetObject().FindChild("chassis/body/facing/load/stardust");
    auto expectRest = [&] {
        RunFor(2);
        EXPECT_TRUE(body.CurrentState().IsName("stay"));
        EXPECT_FALSE(stardust.IsActive());
    };
    EXPECT_TRUE(sleigh.Colliders.at(0)->IsEnabled());
    expectRest();
    sleigh.Summon();
    std::vector<int32_t> gaits;
    float highest = 0, faintest = 1;
    for (int frame = 0; !sleigh.Available() && frame < 1200; ++frame, Frames()) {
        // During a transition the state being entered counts, so a change is noted when it begins.
        // Only changes are stored: a gait flickering at the border would add entries and fail the
        // comparison below.
        const int32_t gait =
            body.NextState().length > 0 ? body.NextState().shortNameHash : body.CurrentState().shortNameHash;
        if (gaits.empty() || gaits.back() != gait) gaits.push_back(gait);
        highest = std::max(highest, sleigh.GetObject().Position().y);
        faintest = std::min(faintest, shadow.GetComponent<SpriteRenderer>()->GetColor().a);
        // The shadow stays at height 0 while the sleigh climbs to 6, and fades out completely on
        // the way.
        ASSERT_NEAR(shadow.Position().y, 0, 1e-3);
        if (frame > 5) ASSERT_TRUE(reindeer.Speed() >= 0.6f && reindeer.Speed() <= 1);
        if (frame == 100) Frames(1, 0);  // a standing clock must not spoil the speed
    }
    EXPECT_GT(highest, 4);
    EXPECT_EQ(faintest, 0);
    EXPECT_THAT(gaits, ElementsAre(NameHash("run_back"), NameHash("go_back")));
    expectRest();

    sleigh.SpeedNormal = 5;  // too slow for a change of its gait, as any speed is where frames are very short
    sleigh.Send();
    // The stardust has to appear even though no change of gait sets it off, and be gone again at
    // rest.
    ASSERT_TRUE(RunUntil([&] { return stardust.IsActive(); }));
    ASSERT_TRUE(RunUntil([&] { return sleigh.Available(); }, 60));
    expectRest();
}

TEST_F(CarTest, AWagonThatIsHomeEarlyStandsStill) {
    Build(R"({ "use": "preview/Camera" })");
    auto& wagon = Build<DeliveryWagon>(Format(R"({ "children": [{0} { "use": "vehicles/Wagon",
        "deliveryWagon": { "PathIn": "#in", "SpeedNormal": 6 } }] })",
                                              Path("in", {{4, 0, 0}, {0, 0, 0}})));
    auto& body = *wagon.GetObject().FindChild("chassis/body")->GetComponent<Animator>();
    wagon.SummonInstant();
    wagon.Send();
    RunFor(0.5);
    EXPECT_TRUE(body.CurrentState().IsName("stay_takes"));
    EXPECT_EQ(wagon.GetObject().Position(), Vector3()) << "it takes its load first";
    ASSERT_TRUE(RunUntil([&] { return wagon.Available(); }));
    // The first look comes in the very frame of the arrival, and the rest cover 8 seconds, so an
    // animation left over from the drive would be caught late as well.
    for (int i = 0; i < 80; ++i, RunFor(0.1)) ASSERT_TRUE(body.CurrentState().IsName("stay_1")) << i;
}

}
