/*
 * Plays fingers and the mouse wheel against the camera and reads back events, centre and zoom. A
 * press becomes a tap, a charge or a scroll; a scroll may glide on after the release, and two
 * fingers make a pinch that settles among the zoom levels. The later tests start their own scenes
 * to vary the authored members, the opening, the screen's shape and the frame rate. The
 * orthographic size follows from the zoom as minZoom + (maxZoom - minZoom) * zoom * zoom, so 0.5
 * gives 5 + 20 * 0.25 = 10.
 */
#include "CameraTest.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "engine/system/Preferences.h"
#include "engine/system/Screen.h"
#include "engine/ui/EventSystem.h"

namespace {

using GestureTest = CameraTest;
bool Yes() { return true; }
bool No() { return false; }

TEST_F(GestureTest, ATapMayWobbleInsideTheDeadZone) {
    // The finger moves 8 pixels on each axis, about 11.3 in all, and still counts as resting.
    Drag({800, 450}, {808, 458}, 0.1);
    EXPECT_THAT(Heard(), ElementsAre("press", "end charge", "tap"));
    EXPECT_THAT(Centre(), IsAt({}));
}

TEST_F(GestureTest, AFingerThatIsLostIsNoTap) {
    WorldTouches::Press({});
    Input::LoseFingers();
    Frames(2);
    // The charge is ended even though no tap follows, so a listener that shows a charge can put it
    // away.
    EXPECT_THAT(Heard(), ElementsAre("press", "end charge"));
}

TEST_F(GestureTest, TheGroundStaysUnderTheFingerAndThenGlidesOut) {
    WorldTouches::Press({3, 0, 1});
    for (Vector2 position : {Vector2(700, 300), Vector2(650, 320), Vector2(600, 340)}) {
        Input::Move(position);
        Frames();
        EXPECT_THAT(GameCamera::PointMouse(), IsAt({3, 0, 1}));
    }
    Vector3 released = Centre();
    WorldTouches::Release();
    // The charge ends once when the scroll begins and again at the release. "end scroll" is not
    // among these events because the glide still belongs to the scroll.
    EXPECT_THAT(Heard(), ElementsAre("press", "end charge", "scroll", "end charge"));
    RunFor(1);
    EXPECT_THAT(Heard(), ElementsAre("end scroll"));
    EXPECT_GT(glm::distance(Centre(), released), 1);
    EXPECT_LT(glm::distance(Centre(), released), 15) << "the speed is limited to 150";
}

TEST_F(GestureTest, TheNextPressCatchesTheGlide) {
    WorldTouches::Drag({}, {8, 0, 0}, 0.1);
    Frames(3);
    Heard();
    WorldTouches::Press(Centre());
    const Vector3 caught = Centre();
    Frames(3);
    EXPECT_THAT(Centre(), IsAt(caught));
    WorldTouches::MoveTo(caught + AxisRight * 4.f);
    // The press itself ends the old scroll, before the finger has moved. The new scroll begins
    // only with the move.
    EXPECT_THAT(Heard(), ElementsAre("press", "end scroll", "end charge", "scroll"));
}

TEST_F(GestureTest, AFrameWithoutTimeDoesNotLoseTheView) {
    WorldTouches::Press({});
    WorldTouches::MoveTo({2, 0, 0});
    // Two frames of zero seconds. A speed measured over them would be infinite or not a number,
    // and the distance check at the end fails for either.
    Frames(2, 0);
    WorldTouches::Release();
    RunFor(1);
    EXPECT_EQ(Heard().back(), "end scroll");
    EXPECT_THAT(Centre(), IsAt({-2, 0, 0}, 2));
}

TEST_F(GestureTest, ALongPressIsATapFirstThenNothingThenComplete) {
    // The charge begins although one of the two subscribers declines. Compare OnClickValidate
    // below, where a No beside a Yes drops the press.
    GameCamera::OnClickBeginCharge.Add<&No>();
    GameCamera::OnClickBeginCharge.Add<&Yes>();
    auto holdFor = [](double seconds) {
        WorldTouches::Press({}, seconds);
        WorldTouches::Release();
        return Heard();
    };
    EXPECT_THAT(holdFor(0.1), ElementsAre("press", "end charge", "tap"));
    // Too long for a tap and too short for a charge, so the release has no effect beyond ending
    // the charge.
    EXPECT_THAT(holdFor(0.5), ElementsAre("press", "end charge"));

    WorldTouches::Press({}, 1.05);
    EXPECT_THAT(Heard(), ElementsAre("press", "charged", "end charge"));
    // A completed charge uses the press up: the same finger can neither scroll nor tap any more.
    WorldTouches::MoveTo({4, 0, 0});
    WorldTouches::Release();
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_THAT(Centre(), IsAt({}));
}

TEST_F(GestureTest, OneValidatorOrAMissingEventSystemDropsThePress) {
    GameCamera::OnClickValidate.Add<&Yes>();
    GameCamera::OnClickValidate.Add<&No>();
    WorldTouches::Tap({});
    // With the validators gone, only the disabled event system can be what drops the second tap.
    GameCamera::OnClickValidate.Clear();
    Scenes::Find<EventSystem>()->SetEnabled(false);
    WorldTouches::Tap({});
    EXPECT_THAT(Heard(), ElementsAre("press", "press"));
}

TEST_F(GestureTest, APressOnTheInterfaceNeverScrollsTheWorld) {
    BuildUi(R"({ "frame": { "size": 200 }, "panel": { "style": "tile" } })");
    // The drag leaves the panel on its way, but the place where it began decides. "press" is
    // raised all the same, as it comes before the interface is asked.
    Drag({800, 450}, {200, 200});
    EXPECT_THAT(Heard(), ElementsAre("press"));
    EXPECT_THAT(Centre(), IsAt({}));
}

TEST_F(GestureTest, AFailingSubscriberCostsOneTap) {
    constexpr auto fail = [] { throw std::runtime_error("broken"); };
    GameCamera::OnClick.Add<fail>();
    WorldTouches::Tap({});
    EXPECT_TRUE(TookOneError("broken"));
    GameCamera::OnClick.Remove<fail>();
    // The exception must not leave the press half finished, or the next tap and drag would fail.
    EXPECT_TRUE(PlayerHasControl());
}

TEST_F(GestureTest, ASecondFingerEndsTheScrollWithoutInertia) {
    WorldTouches::Press({});
    WorldTouches::MoveTo({4, 0, 0});
    Heard();
    Input::Press({100, 100}, 1);
    Frames();
    EXPECT_THAT(Heard(), ElementsAre("end charge", "end scroll"));
    // Taken while both fingers are still down, so any glide after the releases would show as a
    // difference.
    Vector3 stopped = Centre();
    Input::Release(1);
    WorldTouches::Release();
    RunFor(1);
    EXPECT_THAT(Centre(), IsAt(stopped));
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(GestureTest, RestrictionsAreToldAndHoldTheView) {
    GameCamera::Block(&Thing(), Restrictions::Map);
    WorldTouches::Tap({});
    EXPECT_THAT(Heard(), ElementsAre("blocked press", "end charge", "blocked tap"));
    WorldTouches::Drag({}, {4, 0, 0});
    // The gesture is reported in full although the view stays put. With nothing to glide, "end
    // scroll" comes right with the release.
    EXPECT_THAT(Heard(), ElementsAre("blocked press", "end charge", "scroll", "end charge", "end scroll"));
    WorldTouches::Pinch({}, 2);
    EXPECT_THAT(Centre(), IsAt({}));
    EXPECT_FLOAT_EQ(Cam().GetZoom(), 0.5f);
}

TEST_F(GestureTest, TheViewEndsAtTheMarginOfTheBorders) {
    Cam().ScrollTo({500, 7, -500});
    Frames();
    // The box reaches to 10 + 50 in x and to -30 in z, and the margin adds 15 on each side: 75 and
    // -45. The height of 7 is dropped, since the centre lies on the ground.
    EXPECT_THAT(Centre(), IsAt({10 + 50 + 15, 0, -30 - 15}));
}

TEST_F(GestureTest, AFingerAtTheEdgeScrolls) {
    Input::Press({1600, 450});
    Frames();
    // The scroll advances only when called, so it is called once a frame. The finger rests on the
    // right edge of a screen 1600 wide.
    for (int frame = 0; frame < 60; ++frame, Frames()) Cam().DoScreenBorderScroll(0.1f, 5);
    EXPECT_THAT(Centre(), IsAt(Cam().GetObject().Right() * 2.5f));
}

TEST_F(GestureTest, FramesOfAGestureAllocateNothing) {
    // The scroll is begun before the measurement, so that only the frames of a gesture under way
    // are counted, not its start.
    WorldTouches::Press({});
    WorldTouches::MoveTo({2, 0, 0});
    auto wiggle = [] {
        for (float x = 0; x < 20; ++x, Frames()) Input::Move({500 + x * 10, 300});
    };
    EXPECT_EQ(AllocationsIn(wiggle), 0u);
    // With a second finger down, the same movement of the first is measured as a pinch.
    Input::Press({100, 100}, 1);
    Frames(3);
    EXPECT_EQ(AllocationsIn(wiggle), 0u);
}

TEST_F(GestureTest, APinchKeepsTheGroundBetweenTheFingers) {
    Vector3 ground = GameCamera::PointScreen2World({400, 700});
    Input::Press({300, 700}, 0);
    Input::Press({500, 700}, 1);
    Frames();
    Input::Move({800, 200}, 0);
    Input::Move({1200, 200}, 1);
    Frames();
    // The distance between the fingers grows from 200 to 400 pixels, and the zoom is divided by
    // that ratio: 0.5 / 2 = 0.25. Their midpoint travels from {400, 700} to {1000, 200} and takes
    // the ground along.
    EXPECT_FLOAT_EQ(Cam().GetZoom(), 0.25f);
    EXPECT_THAT(GameCamera::PointScreen2World({1000, 200}), IsAt(ground));
}

TEST_F(GestureTest, TheWheelZoomsAroundThePointerUnlessThatIsBlockedOrOverTheInterface) {
    auto turn = [](float notches) {
        Input::TurnWheel(notches);
        Frames(2);
        return Cam().GetZoom();
    };
    Input::Move({400, 700});
    Vector3 ground = GameCamera::PointScreen2World({400, 700});
    EXPECT_LT(turn(1), 0.5f);
    EXPECT_THAT(GameCamera::PointMouse(), IsAt(ground));
    // The wheel stops at the outermost level, 0.9, and not at the zoom's own limit of 1.
    EXPECT_FLOAT_EQ(turn(-100), 0.9f);

    GameCamera::Block(Restrictions::Zoom);
    EXPECT_FLOAT_EQ(turn(1), 0.9f);
    GameCamera::Unblock();
    // An image over the whole screen puts the interface under the pointer.
    Build(R"({ "use": "widgets/Screen", "children": [{ "frame": { "anchors": "stretch" }, "image": {} }] })");
    Frames();
    EXPECT_FLOAT_EQ(turn(1), 0.9f);
}

TEST_F(GestureTest, TwoFingersOnOnePixelLeaveTheZoomAlone) {
    Input::Press({300, 700}, 0);
    Input::Press({300, 700}, 1);
    Frames(3);
    // The distance goes from 0 to 10 pixels, which has no usable ratio. Only the midpoint moves,
    // by 5 pixels, and the tolerance below allows for that.
    Input::Move({310, 700}, 1);
    Frames();
    EXPECT_FLOAT_EQ(Cam().GetZoom(), 0.5f);
    EXPECT_THAT(Centre(), IsAt({}, 0.5f));
}

TEST_F(GestureTest, APinchGlidesOneLevelOnInItsDirection) {
    struct Case {
        float from, factor, end;
    };
    // 0.6 by 1.1 gives about 0.545, near the level 0.5, and the glide goes one further in, to 0.2.
    // The level 0.6 is passed over as it is not for snapping. A factor of 1 counts as outward, and
    // at either end there is no further level to go to.
    for (auto [from, factor, end] :
         {Case{0.5f, 0.9f, 0.9f}, {0.6f, 1.1f, 0.2f}, {0.5f, 1, 0.9f}, {0.25f, 2, 0.2f}, {0.9f, 0.5f, 0.9f}}) {
        Cam().Zoom(from, true);
        WorldTouches::Pinch({}, factor);
        RunFor(4);
        EXPECT_FLOAT_EQ(Cam().GetZoom(), end) << from << " by " << factor;
    }
}

TEST_F(GestureTest, AnAnimatedZoomTakesASecondAndKeepsTheFingersOut) {
    Cam().Zoom(0.6f, true);
    Cam().Zoom(GameCamera::ZoomLevel::Close);
    EXPECT_FLOAT_EQ(Cam().ZoomTarget(), 0.2f);
    RunFor(0.5);
    // Stands for a finger's zoom during the animation. It has no effect: halfway from 0.6 to 0.2
    // the zoom is still 0.4.
    Cam().TrySetZoom(1);
    EXPECT_NEAR(Cam().GetZoom(), 0.4f, 0.01f);
    RunFor(0.55);
    EXPECT_FLOAT_EQ(GameCamera::GetCamera()->orthographicSize, 5 + 20 * 0.2f * 0.2f);
    EXPECT_EQ(GameCamera::GetRestrictions(), Restrictions::None);

    Cam().Zoom(0.9f);
    // An instant zoom replaces the running animation and is limited to 1.
    Cam().Zoom(7.f, true);
    RunFor(0.1);
    EXPECT_EQ(Cam().GetZoom(), 1);
    EXPECT_EQ(GameCamera::GetRestrictions(), Restrictions::None) << "the block ends with its animation";
}

TEST_F(GestureTest, APinchBeforeOrDuringAZoomOfTheGameDoesNotUndoIt) {
    for (bool isBefore : {true, false}) {
        Cam().Zoom(0.5f, true);
        if (!isBefore) Cam().Zoom(0.3f);
        WorldTouches::Pinch({}, 0.9f);
        // 0.3 is not one of the levels, so a glide left over from the pinch would end somewhere
        // else and be noticed.
        if (isBefore) Cam().Zoom(0.3f);
        RunFor(4);
        EXPECT_FLOAT_EQ(Cam().GetZoom(), 0.3f) << isBefore;
    }
}

// Leaves the start to each test, which must call Start or StartGame before it uses Cam().
class AuthoredCameraTest : public CameraTest {
    void SetUp() override {}
};

TEST_F(AuthoredCameraTest, MarginsWiderThanTheBoxKeepToItsMiddle) {
    Start(R"("borderMod": [40, 40])");
    Cam().ScrollTo({-500, 0, 500});
    Frames();
    // In x the left edge moves in from -40 to 0. In z the edges would cross, -30 + 40 = 10 against
    // 30 - 40 = -10, so the middle is taken.
    EXPECT_THAT(Centre(), IsAt({0, 0, 0}));
}

TEST_F(AuthoredCameraTest, WithoutSnappingAPinchOnlyReturnsIntoTheLevels) {
    Start(R"("ZoomLevels": [ { "Value": 0.3, "UseForSnapping": false }, { "Value": 0.6, "UseForSnapping": false } ])");
    WorldTouches::Pinch({}, 1.5f);
    RunFor(4);
    // 0.6 / 1.5 = 0.4 lies between the levels and stays. The next pinch leads to 0.4 / 4 = 0.1,
    // which is outside and returns to 0.3.
    EXPECT_NEAR(Cam().GetZoom(), 0.4f, 1e-4);
    WorldTouches::Pinch({}, 4);
    RunFor(4);
    EXPECT_FLOAT_EQ(Cam().GetZoom(), 0.3f);
}

TEST_F(AuthoredCameraTest, ACameraOfOneSizeKeepsItsZoomWhenItTakesAnothersPlace) {
    // With equal limits the size says nothing about the zoom, and working it out would divide by
    // zero.
    Start(R"("minZoom": 8, "maxZoom": 8)");
    Cam().SyncCamera(*GameCamera::GetCamera(), 1, false);
    EXPECT_FLOAT_EQ(Cam().GetZoom(), 0.5f);
}

TEST_F(AuthoredCameraTest, APerspectiveCameraZoomsByItsDistance) {
    Start(R"("minZoom": -80, "maxZoom": -270)");
    GameCamera::GetCamera()->orthographic = false;
    GameCamera::GetCamera()->nearPlane = 1;
    Cam().Zoom(1.f, true);
    Frames();
    EXPECT_THAT(Cam().GetObject().Position(), IsAt(Cam().GetObject().Forward() * -270.f));
    // The distance follows the same square as the size: -80 - 190 * 0.5 * 0.5 = -127.5.
    Cam().MoveTo(Cam().GetObject().Forward() * -127.5f + AxisRight, false);
    EXPECT_NEAR(Cam().GetZoom(), 0.5f, 1e-3);
    EXPECT_THAT(GameCamera::PointCamera(), IsAt(AxisRight));
}

TEST_F(AuthoredCameraTest, TheFrameRateSinksWhileNobodyTouchesUnlessTheInterfaceIsBlocked) {
    Start(R"("FPS_Min": 25)");
    RunFor(17);
    EXPECT_EQ(Clock::TargetFrameRate(), 25) << "nobody has touched it yet";
    WorldTouches::Tap({});
    // The waits add up from the tap: 1.9, 2.1, 11.9, 14.5 and 17.5 seconds. The first two enclose
    // the first drop closely.
    for (auto [seconds, rate] : {std::pair(1.9, 60), {0.2, 45}, {9.8, 45}, {2.6, 35}, {3.0, 25}}) {
        RunFor(seconds);
        EXPECT_EQ(Clock::TargetFrameRate(), rate);
    }
    static constexpr auto fly = [](bool) { Cam().Show({5, 0, 0}); };
    GameCamera::OnClick.Add<fly>();
    WorldTouches::Tap({});
    GameCamera::OnClick.Remove<fly>();
    RunFor(4);
    EXPECT_EQ(Clock::TargetFrameRate(), 45) << "the tap has moved the camera";
    GameCamera::Block(&Thing(), Restrictions::UI);
    EXPECT_EQ(Clock::TargetFrameRate(), 60);
    WorldTouches::Tap({});
    RunFor(3);
    EXPECT_EQ(Clock::TargetFrameRate(), 60);
}

TEST_F(AuthoredCameraTest, AChosenFrameRateHoldsAndIsKept) {
    Start();
    EXPECT_FALSE(Preferences::Has("fps"));
    Cam().SetTargetFPS(30);
    ASSERT_TRUE(Preferences::Save());
    Preferences::Reload();
    // Makes sure that the 30 found after loading can only come from the stored preference.
    Clock::SetTargetFrameRate(60);

    Scenes::Load("Test");
    WorldTouches::Tap({});
    GameCamera::Block(&Thing(), Restrictions::UI);
    RunFor(3);
    EXPECT_EQ(Clock::TargetFrameRate(), 30);
    // A negative rate takes the choice back.
    Cam().SetTargetFPS(-1);
    EXPECT_EQ(Clock::TargetFrameRate(), 60);
}

TEST_F(AuthoredCameraTest, ATurnOfTheScreenTakesAlongWhoeverLooksFromTheNormalZoom) {
    StartGame();
    RunFor(1.5);
    const float wide = Cam().GetZoom();
    auto turn = [](Vector2Int size) {
        Screen::SetSize(size);
        Frames();
        return Cam().GetZoom();
    };
    const float upright = turn({900, 1600});
    EXPECT_GT(upright, wide);
    EXPECT_EQ(Cam().DefaultZoom(), upright);
    // Asks for the normal zoom of the former shape and gets that of the present one.
    Cam().Zoom(wide);
    RunFor(1.2);
    EXPECT_EQ(Cam().GetZoom(), upright) << "as a window does that was open during the turn";
    EXPECT_EQ(turn({1600, 900}), wide);
    // 0.5 is not the normal zoom, so the next turn leaves it alone.
    Cam().Zoom(0.5f, true);
    EXPECT_EQ(turn({900, 1600}), 0.5f);
}

TEST_F(AuthoredCameraTest, TheGameOpensWithAZoom) {
    StartGame();
    EXPECT_FLOAT_EQ(Cam().GetZoom(), Cam().DefaultZoom() + 0.25f);
    RunFor(1.4);
    EXPECT_FLOAT_EQ(Cam().GetZoom(), Cam().DefaultZoom());
    EXPECT_EQ(Camera::Main(), GameCamera::GetCamera());
    EXPECT_TRUE(EventSystem::Current());
}

TEST_F(AuthoredCameraTest, AZoomOfTheGameEndsTheOpening) {
    StartGame();
    Cam().Zoom(0.9f, true);
    RunFor(1.5);
    EXPECT_FLOAT_EQ(Cam().GetZoom(), 0.9f);
}

TEST_F(AuthoredCameraTest, AFlightThatCutsTheOpeningShortStillReachesItsZoom) {
    StartGame();
    RunFor(0.3);
    Cam().Show({5, 0, 0});
    // The flight takes over the opening's target. Without that the zoom would stay where it was
    // after 0.3 seconds.
    EXPECT_EQ(Cam().ZoomTarget(), Cam().DefaultZoom());
    RunFor(1.5);
    EXPECT_FLOAT_EQ(Cam().GetZoom(), Cam().DefaultZoom());
}

}
