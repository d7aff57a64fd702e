/*
 * Drives vehicles along short paths and checks where they are at each step, which hooks fire in
 * which order, and what state they end in. WatchedVehicle and the Reactors write into one shared
 * list of notes, so the order between the vehicle's own hooks and its reactors shows up as the
 * order of strings. A test first sets the paths, speeds and reactors it needs, then calls Wake,
 * which loads the vehicle and activates it. After that it gives requests and lets frames pass.
 * Several expected numbers rest on one fact: a way of 10 units takes 2 seconds.
 */
#include "engine/scene/BoxCollider.h"
#include "presentation/behaviours/BezierPath.h"
#include "support/GameTest.h"
#include "town/vehicles/IVehicleMoveReactor.h"

namespace {

using testing::ElementsAre;
using Notes = std::vector<std::string>;

MATCHER_P(IsAt, place, "") { return glm::distance(arg, Vector3(place)) < 2e-3f; }

// One call of OnMove. The first three are its arguments; reached is where the object stood at that
// moment, which differs from current because a step does not close the whole gap.
struct Move {
    Vector3 previous, current, future, reached;
    float yaw;
};

// The using declaration lets tests call these base members directly. OnMove records and does not
// call the base, while OnAway passes the call on.
struct WatchedVehicle : Vehicle {
    using Vehicle::OnMove, Vehicle::PathInCache, Vehicle::RotateTowardPathRoutine;

    void OnPathBegin(const PathData&) override { notes.push_back("begin"); }
    void OnMove(SceneObject& moved, Vector3 previous, Vector3 current, Vector3 future, Quaternion rotation) override {
        // Recorded before the callback runs, so a step is kept even when the callback replaces the
        // path.
        moves.push_back({previous, current, future, moved.Position(), ToEuler(rotation).y});
        if (onMove) onMove(current);
    }
    void OnAway() override { notes.push_back("away"), Vehicle::OnAway(); }
    void Returned() {
        notes.push_back("return");
        // The action is moved out before it is called. It therefore runs once, may set a new
        // onReturn, and survives when it destroys this vehicle.
        if (auto action = std::exchange(onReturn, {})) action();
    }

    Notes notes;
    std::vector<Move> moves;
    std::function<void(Vector3)> onMove;
    std::function<void()> onReturn;
};

// Holds a reference to the vehicle's notes, so it must not write after the vehicle is gone. The
// name tells several reactors apart.
struct Reactor : Component, IVehicleMoveReactor {
    Reactor(std::string name, Notes& notes) : name(std::move(name)), notes(notes) {}
    void PathBegin(const Vehicle::PathData&) override { notes.push_back(name + " begin"); }
    void PathDone(const Vehicle::PathData&) override { notes.push_back(name + " done"); }
    void OnMove(SceneObject* given, Vector3, Vector3, Quaternion) override { parent = given; }

    std::string name;
    Notes& notes;
    SceneObject* parent = nullptr;
};

struct VehicleTest : GameTest {
    // Nodes are placed in world space after they are attached to the path. An empty list gives a
    // path with no nodes.
    BezierPath& Path(std::vector<Vector3> places) {
        auto& path = SceneObject::Create("path", &yard).AddComponent<BezierPath>();
        for (Vector3 place : places) {
            path.Nodes.push_back(&SceneObject::Create("node", &path.GetObject()));
            path.Nodes.back()->SetPosition(place);
        }
        return path;
    }
    // It comes from x = 10 to the origin.
    WatchedVehicle& Wake(std::vector<Vector3> in = {{10, 0, 0}, {0, 0, 0}}) {
        // The way in has to be there before OnLoaded, which reports an error without one. The cart
        // is built inactive and is switched on last, so no frame can run on a half-prepared
        // vehicle.
        vehicle.PathIn = &Path(in);
        vehicle.OnReturnEvent.Add<&WatchedVehicle::Returned>(&vehicle);
        vehicle.OnLoaded();
        object.SetActive(true);
        return vehicle;
    }
    bool ComesHome() {
        return RunUntil([&] { return vehicle.Available(); });
    }

    // The order of these members matters: each is initialised from the one before it, in order of
    // declaration.
    SceneObject& yard = Build(R"({"children": [{"name": "cart", "active": false, "children": [
        {"name": "hidden", "active": false, "parts": ["BoxCollider"]}]}]})");
    SceneObject &object = *yard.FindChild("cart"), &hidden = *object.FindChild("hidden");
    BoxCollider& collider = *hidden.GetComponent<BoxCollider>();
    WatchedVehicle& vehicle = object.AddComponent<WatchedVehicle>();
};

TEST_F(VehicleTest, ASentVehicleGoesOutTurnsRoundAndReportsItsReturnOnce) {
    auto& first = object.AddComponent<Reactor>("a", vehicle.notes);
    hidden.AddComponent<Reactor>("b", vehicle.notes);
    Wake().Send();
    EXPECT_THAT(object.Position(), IsAt(Vector3(10, 0, 0)));
    EXPECT_TRUE(vehicle.notes.empty()) << "it has never been summoned";
    // Puts it at the end of the way in without a drive, so the reactors hear "done" with no
    // "begin" and no return is reported. The Summon that follows adds nothing, as the vehicle is
    // already there.
    vehicle.SummonInstant();
    vehicle.Summon();
    EXPECT_THAT(std::exchange(vehicle.notes, {}), ElementsAre("b done", "a done"));
    EXPECT_THAT(object.Position(), IsAt(Vector3()));

    vehicle.Send("anywhere");
    float farthest = 0;
    int frames = 0;
    for (; !vehicle.Available() && frames < 600; ++frames, Frames()) {
        ASSERT_FALSE(collider.IsEnabled());
        farthest = std::max(farthest, object.Position().x);
        // Asked again in every frame. The notes below hold each begin once, so repeated requests
        // on the way are ignored.
        vehicle.Send();
    }
    RunFor(1);
    EXPECT_NEAR(frames, 243, 1);
    EXPECT_NEAR(farthest, 10, 0.05);
    EXPECT_TRUE(collider.IsEnabled());
    EXPECT_EQ(first.parent, &yard);
    // The reactor on the hidden child is told before the one on the vehicle's own object, and both
    // after the vehicle's own begin but before its away or return.
    EXPECT_THAT(vehicle.notes, ElementsAre("begin", "b begin", "a begin", "b done", "a done", "away", "begin",
                                           "b begin", "a begin", "b done", "a done", "return"));
}

TEST_F(VehicleTest, EachStepIsEasedAndClosesNineTenthsOfTheGap) {
    vehicle.kInertial = 0.25f / (0.033f * 0.5f);  // a quarter of the way ahead
    Wake().SummonInstant();
    vehicle.Send();
    Frames(10, 0.5);
    ASSERT_EQ(vehicle.moves.size(), 10u);
    // Steps of 0.5 seconds are quarters of the way. Five lead out and five back, and 10 stands
    // there twice because each path starts with a step at its very beginning.
    const float places[] = {0, 1.1959f, 3.4467f, 6.5049f, 10, 10, 6.5049f, 3.4467f, 1.1959f, 0};
    float stands = 0;
    for (int i = 0; i < 10; ++i) {
        const Move& move = vehicle.moves[i];
        EXPECT_NEAR(move.previous.x, stands, 1e-3) << i;
        EXPECT_NEAR(move.current.x, places[i], 1e-3) << i;
        // One quarter ahead is the next entry; at the end of a path it is held at the last point.
        EXPECT_NEAR(move.future.x, places[i % 5 == 4 ? i : i + 1], 1e-3) << i;
        // The sum is carried into the next round as the expected previous. With 0 and 1.1959 it
        // becomes 1.0763, and then 1.0763 + (3.4467 - 1.0763) * 0.9 = 3.2097.
        EXPECT_NEAR(move.reached.x, stands += (places[i] - stands) * 0.9f, 1e-3) << i;
    }
}

TEST_F(VehicleTest, RotationsGoByControlPointAndAReversedPathIsDrivenWhole) {
    BezierPath& path = Path({{0, 0, 0}, {3, 0, 4}, {3, 0, 9}});
    path.Nodes[1]->SetEuler({0, 40, 0});
    path.Nodes[2]->SetEuler({0, 120, 0});
    auto data = std::make_shared<Vehicle::PathData>(path.Nodes);
    EXPECT_FLOAT_EQ(data->Length, 10);
    EXPECT_FLOAT_EQ(data->CalculateLength(false), 20);
    data->Rotate(10);
    const float yaws[] = {10, 40, 90, 130, 130};
    ASSERT_EQ(data->Rotation.size(), 5u);
    for (int i = 0; i < 5; ++i) EXPECT_NEAR(ToEuler(data->Rotation[i]).y, yaws[i], 0.01) << i;

    data->IsReversed = true;
    Wake().Set(data);
    // Whole seconds here, so the three steps fall at the start, the middle and the end.
    Frames(3, 1);
    ASSERT_EQ(vehicle.moves.size(), 3u);
    EXPECT_THAT(vehicle.moves[0].current, IsAt(Vector3(3, 0, 9)));
    EXPECT_THAT(vehicle.moves[2].current, IsAt(Vector3()));
    // Halfway in time is 0.34467 of the way. Times five rotations that is 1.72, so the yaw lies
    // 0.72 of the way from the second (40) to the third (90), about 76. The rotations are read in
    // their own order although the path is reversed.
    EXPECT_NEAR(vehicle.moves[1].yaw, 40 + 50 * (0.34467f * 5 - 1), 0.05);
    EXPECT_EQ(vehicle.moves[1].future, vehicle.moves[1].current);
    // The rotation is handed to OnMove, and the override here does not apply it.
    EXPECT_EQ(object.Euler(), Vector3());
}

TEST_F(VehicleTest, HurriedOnItsWayOutItComesBackOnTheFastPath) {
    hidden.AddComponent<Reactor>("a", vehicle.notes);
    vehicle.PathOut = &Path({{0, 0, 0}, {-10, 0, 0}});
    vehicle.PathSpeedUp = &Path({{0, 0, 10}, {0, 0, 1}});
    // The fast path is 9 long, so it takes 0.5 seconds: still running after 0.45, over after 0.55.
    vehicle.SpeedFast = 18;
    Wake().SummonInstant();
    vehicle.Send();
    RunFor(1);
    EXPECT_LT(object.Position().x, -3);
    vehicle.notes.clear();
    vehicle.SpeedUp(-1);
    RunFor(0.45);
    EXPECT_TRUE(vehicle.IsSpeedUp());
    RunFor(0.1);
    // No "away" appears, because the way out was broken off and never finished.
    EXPECT_THAT(vehicle.notes, ElementsAre("begin", "a begin", "a done", "return"));
    EXPECT_LT(glm::distance(object.Position(), {0, 0, 1}), 0.02);
    EXPECT_FALSE(vehicle.IsSpeedUp());
}

TEST_F(VehicleTest, AnInstantSummonLeavesARunningPathAlone) {
    vehicle.PathFirst = &Path({{0, 0, 10}, {0, 0, 5}});
    Wake().PlayFirstAppearance();
    RunFor(0.5);
    vehicle.SummonInstant();
    // It counts as available at once, yet the first appearance goes on to its own end at z = 5
    // instead of jumping to the origin.
    EXPECT_TRUE(vehicle.Available() && collider.IsEnabled());
    EXPECT_THAT(vehicle.notes, ElementsAre("begin"));
    RunFor(1);
    EXPECT_NEAR(object.Position().z, 5, 0.02);
}

TEST_F(VehicleTest, ItsOwnHooksMayStartTheNextPathOrDestroyIt) {
    vehicle.onReturn = [&] { vehicle.Send(); };
    Wake().Summon();
    RunFor(2.5);
    EXPECT_TRUE(vehicle.IsGoingOut());

    // Replaced in its very last step, the way out is never done; and the new path can be replaced in its turn.
    vehicle.onMove = [&](Vector3 current) {
        // True in the last step of the way out alone. The summon comes from inside that step, so
        // the old path must not go on to report that it is done.
        if (vehicle.IsGoingOut() && current.x > 9.9999f) vehicle.Summon();
    };
    RunFor(2.5);
    vehicle.Summon();
    ASSERT_TRUE(ComesHome());
    RunFor(3);
    // In order: the way in and its return, the way out, the way back begun in its last step, the
    // same way begun again by the second Summon, and the return. There is no "away", and no
    // further trip, as onReturn was emptied by its first use.
    EXPECT_THAT(vehicle.notes, ElementsAre("begin", "return", "begin", "begin", "begin", "return"));

    EXPECT_EQ(Vehicle::Vehicles.at(&Vehicle::StaticType()), &vehicle);
    // Without this the way out would be replaced again and the trip would not run its normal
    // course.
    vehicle.onMove = {};
    // Destroys the vehicle inside its own return event, along with the path and nodes it has just
    // driven. Nothing after this may touch vehicle or object.
    vehicle.onReturn = [&] { DestroyNow(&yard); };
    vehicle.Send();
    RunFor(5);
    EXPECT_TRUE(Vehicle::Vehicles.empty());
}

TEST_F(VehicleTest, APathWithoutLengthPutsItThereAndEndsAsUsual) {
    const Vector3 there{4, 0, 2};
    Wake();
    // One node, two nodes in the same place, and none at all. The last has no place to go to, so
    // the vehicle stays where it was put.
    for (auto& places : std::vector<std::vector<Vector3>>{{there}, {there, there}, {}}) {
        object.SetPosition({});
        vehicle.Set(std::make_shared<Vehicle::PathData>(Path(places).Nodes));
        // A frame of no duration is enough, so a zero length must not leave it waiting for time to
        // pass.
        Frames(1, 0);
        EXPECT_EQ(object.Position(), places.empty() ? Vector3() : there);
        EXPECT_THAT(std::exchange(vehicle.notes, {}), ElementsAre("begin", "return"));
    }
}

TEST_F(VehicleTest, WithoutAWayInItSaysSoAndIgnoresRequests) {
    Wake();
    auto& lost = Build<Vehicle>(R"({"vehicle": {}, "parts": ["BoxCollider"]})");
    EXPECT_TRUE(TookOneError("Path is null for " + lost.GetObject().Name()));
    lost.Summon();
    lost.PlayFirstAppearance();
    lost.SummonInstant();
    lost.Send();
    Frames(3);
    EXPECT_TRUE(lost.Available());
    ASSERT_EQ(lost.Colliders.size(), 1u);
    EXPECT_EQ(lost.Colliders[0], lost.GetComponent<BoxCollider>());
    DestroyNow(&lost);
    // Both have the same type and thus the same key. Destroying the second must not take away the
    // entry of the first.
    EXPECT_EQ(Vehicle::Vehicles.at(&Vehicle::StaticType()), &vehicle);
}

TEST_F(VehicleTest, ItTurnsTowardAPathTheShortWayInATimeThatGrowsWithTheAngle) {
    Wake({{10, 5, 0}, {0, 0, 0}, {0, 0, 10}});
    object.SetEuler({0, 359, 0});
    Frames(1, 0.25);
    RoutineHandle turn = vehicle.StartRoutine(vehicle.RotateTowardPathRoutine(vehicle.PathInCache, false));
    Frames(1, 0.25);
    // From 359 to 270 is 89 degrees the short way, and 271 the other. After 0.25 seconds half of
    // it is done: 359 - 44.5 = 314.5.
    EXPECT_NEAR(object.Euler().y, 314.5, 0.01);
    Frames(2, 0.26);
    EXPECT_FALSE(turn);
    EXPECT_NEAR(object.Euler().y, 270, 0.01);

    vehicle.PathInCache->IsReversed = true;
    vehicle.StartRoutine(vehicle.RotateTowardPathRoutine(vehicle.PathInCache, true));
    // No frame has passed: with true the turn is made at once. Reversed, the path starts at z = 10
    // and runs toward the origin, which is a yaw of 180.
    EXPECT_NEAR(object.Euler().y, 180, 0.01);
}

}
