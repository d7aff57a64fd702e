/*
 * Checks the camera's own movements: flights to a target, following, jumps and shakes. A flight
 * holds Restrictions::Move until it arrives, which is what Arrives waits for, and PlayerHasControl
 * then proves by touch that input is back. A subscriber of OnCameraReach serves a single arrival.
 * A new flight ends the one before it and raises that event for it, so tests subscribe after the
 * call that starts the flight they mean.
 */
#include "CameraTest.h"
#include "Marker.h"
#include "engine/scene/BoxCollider.h"
#include "engine/scene/Pool.h"

using testing::Each;
using testing::FloatNear;

namespace {

class FlightTest : public CameraTest {
protected:
    static void NoteReach() { heard.push_back("reached"); }
    static void ListenForReach() { GameCamera::OnCameraReach.Add<&NoteReach>(); }
    static bool Arrives() {
        return RunUntil([] { return !GameCamera::IsRestricted(Restrictions::Move); });
    }
};

TEST_F(FlightTest, AShowTakesTheWorldAwayUntilItArrives) {
    auto marker = Make<Marker>(&Thing({20, 0, 0}));
    Cam().Show(marker.Get());
    ListenForReach();
    WorldTouches::Tap({});
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_THAT(GameCamera::PointCamera(), IsAt(Centre()));

    ASSERT_TRUE(Arrives());
    EXPECT_THAT(Heard(), ElementsAre("reached"));
    // The marker is 4 high, so the flight aims at its middle, 2 above the ground, and that point
    // lands on the centre of the screen.
    EXPECT_NEAR(glm::distance(WorldTouches::ScreenPoint({20, 2, 0}), {800, 450}), 0, 1.5);
    EXPECT_TRUE(PlayerHasControl());
    EXPECT_NEAR(Cam().ShowDuration(Centre() + AxisRight * 30.f), 5.85f, 0.01f);
}

TEST_F(FlightTest, ATapMayStartAFlightAndItsArrivalTheNext) {
    // Runs inside the arrival event and subscribes NoteReach to that same event. The new
    // subscriber has to wait for the second arrival, so "reached" is heard once.
    static constexpr auto flyOn = [] {
        Cam().Show({0, 0, 9});
        ListenForReach();
    };
    static constexpr auto flyOff = [] {
        Cam().Show({5, 0, 0});
        GameCamera::OnCameraReach.Add<flyOn>();
    };
    GameCamera::OnClick.Add<flyOff>();
    WorldTouches::Tap({});
    // Otherwise the tap in PlayerHasControl would start another flight.
    GameCamera::OnClick.Remove<flyOff>();
    Heard();
    RunFor(3);
    EXPECT_THAT(Heard(), ElementsAre("reached"));
    EXPECT_THAT(Centre(), IsAt({0, 0, 9}, 0.03f));
    EXPECT_TRUE(PlayerHasControl());
}

TEST_F(FlightTest, AFlightEndsThePressSilentlyAndTheFlightBeforeItAtOnce) {
    WorldTouches::Press({});
    WorldTouches::MoveTo({2, 0, 0});
    Heard();
    Cam().Show({30, 0, 0});
    ListenForReach();
    WorldTouches::Release();
    Cam().Show({0, 0, 5});
    // The flight to 30 is cut off by the next Show and reports its arrival at that moment. Neither
    // the press it swallowed nor the later release leaves an event.
    EXPECT_THAT(Heard(), ElementsAre("reached"));
    ASSERT_TRUE(Arrives());
    EXPECT_THAT(Centre(), IsAt({0, 0, 5}, 0.03f));
    // The subscriber was spent on the first flight, so the second arrival is silent.
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(FlightTest, AFollowTracksUntilAPressThatIsNotBlocked) {
    SceneObject& cart = Thing({8, 0, 0});
    cart.AddComponent<BoxCollider>().size = {1, 2, 1};
    Cam().Follow(&cart);
    ListenForReach();
    RunFor(1);
    EXPECT_THAT(Heard(), ElementsAre("reached"));

    GameCamera::Block(&cart, Restrictions::Clicks);
    // A blocked tap leaves the follow running, as the cart's next move shows.
    WorldTouches::Tap(Centre());
    Frames(2);
    cart.SetPosition({8, 0, 3});
    EXPECT_EQ(AllocationsIn([] { Frames(5); }), 0u);
    // The box is 2 high, so the view aims 1 above the cart's position, a point that is seen at
    // about {9.22, 0, 4.22} on the ground.
    EXPECT_THAT(Centre(), IsAt(GameCamera::PointFlattenHeight({8, 1, 3})));

    GameCamera::Unblock(&cart);
    Heard();
    WorldTouches::Tap(Centre());
    EXPECT_THAT(Heard(), ElementsAre("press", "stop follow", "end charge", "tap"));
    EXPECT_THAT(Cam().CurrentShowTargets(), IsEmpty());
    EXPECT_TRUE(PlayerHasControl());
}

TEST_F(FlightTest, NoFlightLeavesTheBordersAndIsPulledBack) {
    SceneObject& beyond = Thing({90, 0, 0});
    const std::pair<const char*, std::function<void()>> flights[] = {
        {"show", [&] { Cam().Show(&beyond, 0); }},
        {"follow", [&] { Cam().Follow(&beyond); }},
        {"follow several", [&] { Cam().Follow(GameCamera::Targets{&beyond, &beyond}); }},
        {"jump", [&] { Cam().ShowInstant({90, 0, 0}); }},
    };
    for (const auto& [name, fly] : flights) {
        Cam().ShowInstant({60, 0, 0});
        fly();
        float farthest = 0;
        // The box ends at 10 + 50 = 60 and the margin adds 15, so the view stops at 75 although
        // the target is at 90. Checking the farthest point besides the last one catches a view
        // that overshoots and is drawn back.
        for (int frame = 0; frame < 400; ++frame, Frames()) farthest = std::max(farthest, Centre().x);
        EXPECT_THAT((std::array{farthest, Centre().x}), Each(FloatNear(75, 0.03f))) << name;
        Cam().StopFollow();
    }
}

TEST_F(FlightTest, InputComesBackWheneverTheTargetIsLost) {
    // The target dies before the first frame, shortly after the start, and long after arrival
    // while it is being tracked.
    for (int frames : {0, 1, 5, 200}) {
        SceneObject& cart = Thing(Centre() + AxisForward * 5.f);
        Cam().Follow(&cart);
        Frames(frames);
        Heard();
        DestroyNow(&cart);
        Frames(2);
        EXPECT_THAT(Heard(), ElementsAre("stop follow")) << frames;
        EXPECT_TRUE(PlayerHasControl()) << frames;
    }
}

TEST_F(FlightTest, WhoeverIsSpawnedInTheFollowedOnesPlaceIsNotFollowed) {
    const SceneObject& original = Thing();
    Pool& carts = Pool::Get("carts");
    SceneObject* cart = carts.Spawn(original, {8, 0, 0});
    Cam().Follow(cart);
    RunFor(1);
    carts.Despawn(cart);
    // The pool hands out the same object again, so comparing pointers can't tell the new one from
    // the old.
    EXPECT_EQ(carts.Spawn(original, {30, 0, 0}), cart);
    RunFor(1);
    EXPECT_THAT(Centre(), IsAt({8, 0, 0}));
    EXPECT_TRUE(PlayerHasControl());
}

TEST_F(FlightTest, SeveralAreFollowedByTheCentreOfThoseThatLive) {
    SceneObject &left = Thing({2, 0, 0}), &right = Thing({10, 0, 0});
    // The empty entry does not count in the mean: (2 + 10) / 2 = 6, where a division by three
    // would give 4.
    Cam().Follow(GameCamera::Targets{&left, nullptr, &right});
    RunFor(1);
    EXPECT_THAT(Centre(), IsAt({6, 0, 0}));
    DestroyNow(&left);
    Frames(2);
    Cam().StopFollow();
    // The second call finds nothing to stop and raises nothing.
    Cam().StopFollow();
    Frames();
    EXPECT_THAT(Heard(), ElementsAre("stop follow"));
    EXPECT_THAT(Centre(), IsAt({10, 0, 0}));
    EXPECT_NEAR(Cam().GetZoom(), 0.5f, 1e-5);
    EXPECT_TRUE(PlayerHasControl());
}

TEST_F(FlightTest, WhileShowIsRestrictedOnlyJumpsAct) {
    GameCamera::Block(&Thing(), Restrictions::Show);
    Cam().Show({5, 0, 0});
    Cam().Follow(&Thing({5, 0, 0}));
    Cam().Zoom(1.f, true);
    RunFor(1);
    EXPECT_THAT(Centre(), IsAt({}));
    Cam().ShowInstant({4, 0, 0});
    EXPECT_THAT(Centre(), IsAt({4, 0, 0}));

    // Puts the camera 50 units from the ground point instead of 200. Its rays are parallel, so the
    // same ground stays in the centre.
    Cam().MoveTo(Vector3(0, 0, 7) - Cam().GetObject().Forward() * 50.f, false);
    Frames();
    EXPECT_THAT(Centre(), IsAt({0, 0, 7}));
    EXPECT_FLOAT_EQ(Cam().GetZoom(), 0.5f) << "an orthographic camera's distance is no zoom";
}

TEST_F(FlightTest, ShakesKeepToTheirSizeAndComeToRest) {
    Vector3 rest = Cam().GetObject().Position();
    auto widestIn = [&](int frames) {
        float widest = 0;
        for (; frames > 0; --frames, Frames())
            widest = std::max(widest, glm::distance(Cam().GetObject().Position(), rest));
        return widest;
    };
    Cam().ShakeUniform(0.3f, 0.5f);
    EXPECT_NEAR(widestIn(45), 0.3f, 1e-3);
    // Exactly zero, not merely close: a remainder would shift the view a little with every shake.
    EXPECT_EQ(widestIn(5), 0);
    Cam().ShakePerlin(2, 1);
    EXPECT_THAT(widestIn(150), testing::AllOf(testing::Gt(0), testing::Lt(0.071f)));
    EXPECT_EQ(widestIn(5), 0);
}

}
