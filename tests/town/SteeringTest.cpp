/*
 * Tests the steering of vehicles, which moves in fixed steps of 0.01 seconds whatever the frame
 * rate. A test builds a path from a few stops, Start places the car on its first point and sends
 * it off, and the Passenger on the car notes each point with the number of steps taken until then.
 * As the steps are fixed, whole trips can be compared by these notes. Other tests set up the car
 * by hand and look at a single step, or at the estimate of a route's time.
 */
#include "support/GameTest.h"
#include "town/vehicles/VehicleController.h"
#include "town/vehicles/VehiclePath.h"
#include "town/vehicles/VehicleViewController.h"

namespace {

using testing::ElementsAre;

// Notes "name@steps" for the points that one vehicle reaches.
struct Passenger : Component {
    void OnWake() override {
        VehicleController::OnPoint.Add<&Passenger::Reached>(this);
        VehicleController::OnFinished.Add<&Passenger::Finished>(this);
    }
    void Reached(VehicleViewController& vehicle, const VehiclePathPoint& point) {
        // The events are shared by all vehicles, so those of the others have to be sorted out
        // here.
        if (&vehicle.GetObject() != &GetObject()) return;
        notes.push_back(Format("{0}@{1}", point.Name(), vehicle.RouteTimePassed));
    }
    void Finished(VehicleViewController& vehicle, VehiclePath*) {
        if (&vehicle.GetObject() != &GetObject()) return;
        notes.push_back("end");
        // The action is taken out before it is called, so it runs once even if it starts another
        // path whose end comes here again.
        if (auto action = std::exchange(atEnd, {})) action();
    }

    std::vector<std::string> notes;
    std::function<void()> atEnd;
};

struct SteeringTest : GameTest {
    struct Stop {
        float x, z;
        // Further JSON members of the point, put in as they are; when empty, the point keeps its
        // default values.
        std::string members = "";
    };
    // Its points are named a, b, c, …
    VehiclePath* Path(std::vector<Stop> stops) {
        // Each point refers to a child of the same object by its letter, so names and targets are
        // written side by side. An empty list gives a path without points, which one test needs.
        std::string points, children;
        char name[] = "a";
        for (const Stop& stop : stops) {
            points += Format(R"({"target": "#{0}", {1}},)", name, stop.members);
            children += Format(R"({"name": "{0}", "position": [{1}, 0, {2}]},)", name, stop.x, stop.z);
            ++name[0];
        }
        return &Build<VehiclePath>(
            Format(R"({"vehiclePath": {"points": [{0}]}, "children": [{1}]})", points, children));
    }
    void Start(VehiclePath* path) {
        // Cleared before the start, since a point with no time to wait may be noted at step 0.
        passenger.notes.clear();
        VehicleController::Warp(car, path);
        VehicleController::StartPath(car, path);
    }
    bool Arrives() {
        // Also true at once for a car that never set off, so tests check the notes or the place as
        // well.
        return RunUntil([&] { return !car.IsMove(); }, 60);
    }
    static bool Near(Vector3 a, Vector3 b) { return glm::distance(a, b) < 1e-3f; }

    // The car gets a parent of its own, which the test of the estimate compares and destroys.
    VehicleViewController& car = Build<VehicleViewController>(R"({"children": [{"vehicleViewController": {}}]})");
    Passenger& passenger = car.GetObject().AddComponent<Passenger>();
};

TEST_F(SteeringTest, ItGathersSpeedInFiveStepsAndRunsTenTimesAsFastWhenHurried) {
    auto& other = Build<VehicleViewController>(R"({"vehicleViewController": {}})");
    VehiclePath* path = Path({{1, 2}, {11, 2, R"("limit": 60)"}, {12, 2, R"("limit": 60)"}});
    VehicleController::Warp(car, path);
    Frames(1, 0);
    EXPECT_TRUE(Near(car.GetObject().Position(), {1, 0, 2}));
    EXPECT_TRUE(Near(car.GetObject().Forward(), AxisRight));
    EXPECT_FALSE(car.IsMove());

    VehicleController::StartPath(car, path);
    // A speed of 5 makes 0.005 units a step, so 9.5 units take 1900 steps, and gathering speed
    // costs a few more. The half unit missing from 10 is the default tolerance.
    EXPECT_NEAR(car.RouteTime, 1903, 1) << "9.5 units to the last point but one";
    Frames(1, 0.01);
    EXPECT_EQ(car.RouteTimePassed, 0) << "exactly one step's time is carried over";
    // With the 0.01 carried over this makes 0.055 seconds, which is five steps, each adding 1 to
    // the speed.
    Frames(1, 0.045);
    EXPECT_TRUE(Near(car.Speed(), {5, 0, 0}));
    EXPECT_TRUE(Near(car.Acceleration(), {1, 0, 0}));
    Frames(1, 1);
    // The first five steps covered 0.015 units, and the hundred steps of this second add 0.5.
    EXPECT_NEAR(car.GetObject().Position().x, 1.515, 1e-3);
    // About 1798 steps remain, or 17.98 seconds, and the fraction is dropped. Ten times as fast it
    // is 1.798, hence the 1 below.
    EXPECT_EQ(car.TimeComeIn(), 17);

    VehicleController::SpeedUp(car);
    EXPECT_EQ(car.TimeComeIn(), 1);
    EXPECT_EQ(AllocationsIn([&] { Frames(1, 0.9955); }), 0u);
    EXPECT_NEAR(car.GetObject().Position().x, 6.515, 1e-3);
    EXPECT_FALSE(other.IsMove() || other.IsSpeedUp() || other.Pos() != Vector3());

    Frames(1, 100);
    EXPECT_FALSE(car.IsMove() || car.IsSpeedUp());
    EXPECT_NEAR(car.Pos().x, 11.5, 0.006) << "no step follows the last point";
}

TEST_F(SteeringTest, TheSameStepsReachTheSamePointsAtAnyFrameRateAndAfterDays) {
    const char* brisk = R"("speed": 30, "limit": 9, "angleAccelerate": 40)";
    VehiclePath* path =
        Path({{0, 0}, {4, 0, brisk}, {5, 4, brisk}, {0, 5, brisk}, {2, 5, R"("speed": -9, "limit": 9)"}});
    auto drive = [&](int rate) {
        Start(path);
        int frames = 0;
        for (; car.IsMove() && frames < 30 * rate; ++frames) Frames(1, 1.0 / rate);
        return std::tuple(passenger.notes, car.Pos(), double(frames) / rate);
    };
    auto [notes, place, seconds] = drive(20);
    // Five points and the end.
    ASSERT_EQ(notes.size(), 6u);
    EXPECT_LT(glm::distance(place, {2, 0, 5}), 0.5);
    // After ten days the clock stands beyond 864,000 seconds, where neighbouring floats are 1/16
    // apart, far more than a step.
    for (double idle : {0.0, 10 * 86'400.0}) {
        Frames(1, idle);
        auto again = drive(144);
        EXPECT_EQ(get<0>(again), notes);
        EXPECT_EQ(get<1>(again), place);
        // At 20 frames a second the end is only noticed at the next frame, up to 0.05 seconds
        // late.
        EXPECT_NEAR(get<2>(again), seconds, 0.051);
    }
}

TEST_F(SteeringTest, APointIsReachedByNearnessByBeingPassedOrByItsTime) {
    const char* exact = R"("speed": 100, "accelerate": 100, "tolerance": 0)";
    Start(Path({{-9, 0}, {0, 0}}));
    // There is no Warp this time, so the car is still at -9 and far from all these points; only
    // their limits can count them as reached.
    VehicleController::StartPath(car, Path({{0, 0, R"("limit": 0)"},
                                            {9, 0, R"("limit": 0, "name": "no time")"},
                                            {9, 0, R"("limit": 0.29, "name": " ")"}}));
    ASSERT_TRUE(Arrives());
    // The blank name of the last point gives way to that of its target, c. Its limit of 0.29 is
    // passed on the 30th step after step 1.
    EXPECT_THAT(passenger.notes, ElementsAre("a@0", "no time@1", "c@31", "end"));

    Start(Path({{0, 0}, {0.95f, 0, exact}, {2, 0, R"("speed": 100, "tolerance": 0.25)"}}));
    ASSERT_TRUE(Arrives());
    // At 0.1 a step, b at 0.95 is passed on the tenth step, at 1.0. The third point is near enough
    // from 1.75 on, which is step 18 at 1.8.
    EXPECT_THAT(passenger.notes, ElementsAre("a@0", "b@10", "c@18", "end"));

    // With 0.1 a step along x: too far behind, too far to the side, and just ahead.
    car.SetSpeed({100, 0, 0});
    VehiclePath* path = Path({{0, 0, exact}});
    // The same 0.04 to the side is accepted at 0.08 beyond the point but not at 0.06, so it is
    // weighed against the way gone past it.
    for (auto [place, passed] : {std::pair(Vector3(0.08f, 0, 0.04f), true),
                                 {{0.11f, 0, 0}, false},
                                 {{0.06f, 0, 0.04f}, false},
                                 {{-0.05f, 0, 0}, false}}) {
        car.SetPos(place);
        EXPECT_EQ(VehicleController::IsFinished(car, path, &path->Points()[0], false, true), passed) << place.x;
    }
}

TEST_F(SteeringTest, OneStepTurnsWithinItsBoundsBrakesAndReverses) {
    struct Case {
        const char* what;
        Stop point;
        Vector3 velocity;          // its heading is +z
        float turn, speed, drift;  // afterwards: the angles of heading and velocity, in thousandths of a radian
    };
    // Half a turn and a quarter turn in thousandths of a radian.
    constexpr float half = 3141.59f, side = half / 2;
    // A step turns the heading by at most the speed in thousandths, by the point's own bound or by
    // the angle still missing, whichever is least. The velocity follows by 11 / (11 + speed) of
    // that turn: at speed 3 the heading turns by 3 and the velocity by 33 / 14, about 2.36.
    const Case cases[] = {
        {"standing", {9, 0}, {}, 0, 1, 0},
        {"bound by speed", {9, 0}, {0, 0, 3}, 3, 4, 3 * 11 / 14.f},
        {"bound by the point", {-9, 0, R"("speed": 50)"}, {0, 0, 20}, -10, 21, -10 * 11 / 31.f},
        {"no further than the point", {0.009f, 9}, {0, 0, 5}, 1, 5, 11 / 16.f},
        {"straight behind", {0, -9}, {0, 0, 5}, 5, 5, 5 * 11 / 16.f},
        {"soft braking steers", {9, 0}, {0, 0, 8}, 8, 7, 8 * 11 / 19.f},
        {"and stops at the speed", {0, 9}, {0, 0, 5.5f}, 0, 5, 0},
        {"hard braking doesn't", {9, 0, R"("useHardBreaking": true)"}, {0, 0, 5.5f}, 5.5f, 4.5f, 0},
        {"but stops at nothing", {0, 9, R"("useHardBreaking": true, "accelerate": 9)"}, {0, 0, 6}, 0, 0, 0},
        {"sliding sideways is not braked hard",
         {0, 9, R"("useHardBreaking": true, "hardControl": 7)"},
         {8, 0, 0},
         0,
         std::sqrt(65.f),
         side / 2},
        {"backing", {0, -9, R"("speed": -5)"}, {}, 0, 1, half},
    };
    for (const Case& c : cases) {
        // Everything a step reads from the car is set anew, so no case depends on the one before.
        car.SetPos({}), car.SetDirection(AxisForward), car.SetSpeed(c.velocity), car.SetReverse(false);
        VehicleController::NextStep(car, Path({c.point})->Points()[0]);
        // Adding 0 turns a negative zero into a positive one; otherwise atan2 could give minus
        // half a turn for a vehicle that backs straight.
        auto angleOf = [](Vector3 v) { return 1000 * std::atan2(v.x + 0.f, v.z + 0.f); };
        EXPECT_NEAR(angleOf(car.Direction()), c.turn, 0.01) << c.what;
        EXPECT_NEAR(glm::length(car.Speed()), c.speed, 1e-3) << c.what;
        EXPECT_NEAR(angleOf(car.Speed()), c.drift, 0.01) << c.what;
        EXPECT_EQ(car.DifDirection(), car.Direction() - AxisForward) << c.what;
    }

    VehicleController::StartPath(car, Path({{3, -3, R"("speed": -20, "limit": 9)"}}));
    // The estimate ends at the last point but one, so a path of a single point has none.
    EXPECT_EQ(car.RouteTime, 0);
    ASSERT_TRUE(Arrives());
    EXPECT_LT(glm::distance(car.Pos(), {3, 0, -3}), 0.5);
    // Heading and velocity are nearly opposite, so it arrived backwards and didn't turn round.
    EXPECT_LT(glm::dot(car.Direction(), Normalized(car.Speed())), -0.99);
}

TEST_F(SteeringTest, APathThatCannotBeDrivenLeavesItStopped) {
    VehiclePath *gapped = Path({{0, 0}, {5, 0}}), *good = Path({{0, 0}, {1, 0}, {9, 0}});
    // The point stays in the path but has lost its target.
    DestroyNow(gapped->Points()[1].Target());
    for (VehiclePath* path : {Path({}), gapped, static_cast<VehiclePath*>(nullptr)}) {
        Start(path);
        EXPECT_TRUE(TookOneError("can't start"));
        RunFor(0.1);
        EXPECT_FALSE(car.IsMove());
        EXPECT_TRUE(passenger.notes.empty());
    }
    Start(good);
    RunFor(0.5);
    // Here the path disappears under a car that is already driving, which has to stop at the next
    // frame.
    DestroyNow(&good->GetObject());
    Frames();
    EXPECT_FALSE(car.IsMove());
}

TEST_F(SteeringTest, APathBegunAtTheEndOfAnotherKeepsItsFirstPoint) {
    VehiclePath* next = Path({{2, 0, R"("limit": 9)"}});
    // Starts the next path from within the event of the first one's end, so whatever the
    // controller clears at an end must be cleared before it tells the listeners.
    passenger.atEnd = [&] { VehicleController::StartPath(car, next); };
    Start(Path({{0, 0}, {1, 0}}));
    ASSERT_TRUE(Arrives());
    // Two points and the end of the first path, then one point and the end of the second.
    EXPECT_EQ(passenger.notes.size(), 5u);
    EXPECT_NEAR(car.Pos().x, 1.5, 0.006);
}

TEST_F(SteeringTest, TheSharedEstimateAlwaysBeginsAtTheFirstPoint) {
    VehiclePath* path = Path({{20, 20}, {20, 24, R"("limit": 60)"}, {20, 30, R"("limit": 60)"}});
    // From z 20 to within half a unit of 24 are 3.5 units, or 700 steps and a few more, which
    // makes 7 whole seconds. The way from the car at the origin to the first point isn't counted.
    EXPECT_EQ(VehicleController::CalcTimeForRoute(path, car), 7);
    VehicleViewController& dummy = VehicleController::DummyController();
    EXPECT_EQ(dummy.GetObject().Parent(), car.GetObject().Parent());
    Frames(1, 30);
    EXPECT_NEAR(dummy.Pos().z, 29.5, 0.006);
    // Only the calculated position moves; the object of the dummy stays where it was.
    EXPECT_EQ(dummy.GetObject().Position(), Vector3());
    // The dummy now stands at the end of the path, and the estimate must put it back to the first
    // point.
    EXPECT_EQ(VehicleController::CalcTimeForRoute(path, car), 7);

    // The dummy hangs under the same parent and is destroyed with it, so the next estimate needs a
    // new one.
    DestroyNow(car.GetObject().Parent());
    EXPECT_EQ(
        VehicleController::CalcTimeForRoute(path, Build<VehicleViewController>(R"({"vehicleViewController": {}})")), 7);
}

}
