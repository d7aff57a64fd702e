/*
 * Checks how places in the world, on the screen and in the interface are turned into one another,
 * and what builds on that: finding and sorting by distance, scenery that shifts with the view, and
 * a cutscene that moves the camera. A raised point is taken to the ground along the line of sight,
 * which at 30 degrees runs about 1.225 units in x and in z for each unit of height.
 */
#include "CameraTest.h"
#include "Marker.h"
#include "engine/anim/TimelinePlayer.h"

namespace {

using GroundTest = CameraTest;

TEST_F(GroundTest, ARaisedPointIsSeenWhereItsGroundPointIs) {
    Vector3 raised(3, 2, -1), ground = GameCamera::PointScreen2World(WorldTouches::ScreenPoint(raised));
    // Two units of height give 2 * 1.2247 = 2.449 on both axes.
    EXPECT_THAT(ground, IsAt({3 + 2.449f, 0, -1 + 2.449f}));
    EXPECT_THAT(GameCamera::PointFlattenHeight(raised), IsAt(ground));
    EXPECT_THAT(GameCamera::PointRaycast(raised), IsAt(ground));
    EXPECT_THAT(GameCamera::PointRaycast(GameCamera::PointObject2FakeGUI(&Thing(raised))), IsAt(ground));
}

TEST_F(GroundTest, AWidgetIsFoundThroughTheCameraOfTheInterface) {
    SceneObject& widget = BuildUi(R"({ "frame": { "size": 50, "position": [100, -50] } })");
    EXPECT_THAT(GameCamera::PointObject2Screen(&widget), IsAt({900, 400, 0}));
}

TEST_F(GroundTest, TheNearestIsTheFirstThatCanBeShown) {
    Cam().ScrollTo({10, 0, 0});
    GameCamera::Objects objects{nullptr, &Thing(), &Thing({12, 0, 0}), &Thing({8, 0, 0})};
    // The objects at 12 and 8 are equally far from the centre at 10, so the earlier one in the
    // list wins.
    EXPECT_EQ(GameCamera::FindNearest(objects), objects[2].Get());
    EXPECT_EQ(GameCamera::FindNearest(objects, [](auto& o) { return o.Position().x < 5; }), objects[1].Get());
    EXPECT_EQ(GameCamera::FindNearest(GameCamera::Objects{}), nullptr);

    auto viewless = Make<Marker>(), far = Make<Marker>(objects[1]);
    EXPECT_EQ(GameCamera::FindNearest(std::array{viewless.Get(), far.Get()}), far.Get());
    // An entry without a scene object is returned only when there is no better one.
    EXPECT_EQ(GameCamera::FindNearest(std::array{viewless.Get()}), viewless.Get());

    auto sorted = objects;
    GameCamera::SortByDistance(sorted, {7, 0, 0});
    // Distances from 7 are 1, 5 and 7, and the empty entry goes last.
    EXPECT_THAT(sorted, ElementsAre(objects[3], objects[2], objects[1], objects[0]));
}

TEST_F(GroundTest, SceneryShiftsAgainstTheViewAndHidesBelowItsLine) {
    SceneObject& layer = Build(
        R"({ "paralax": { "YBorder": [-0.5, -0.1], "DisableChildObjects": true }, "children": [{ "name": "hill" }] })");
    Vector3 right = Cam().GetObject().Right(), ahead = Normalized({1, 0, 1});
    Cam().ScrollTo(right * 10.f + ahead * 8.f);
    Frames();
    // Ten units to the right shift the layer by one to the left, and eight ahead lower it by 0.2.
    EXPECT_THAT(layer.Position(), IsAt(-right - Cam().GetObject().Up() * 0.2f));
    EXPECT_TRUE(layer.FindChild("hill")->IsActive());
    Cam().Zoom(1.f, true);
    Frames();
    EXPECT_FALSE(layer.FindChild("hill")->IsActive());
}

TEST_F(GroundTest, ACutsceneLeadsTheCameraAndLeavesItThere) {
    auto& player = Build<TimelinePlayer>(R"({
        "timelinePlayer": { "timeline": { "tracks": [
            { "is": "TimelineCameraTrack", "clips": [{ "TargetCamera": "shot", "length": 2, "fadeIn": 1 }] } ] } },
        "children": [ { "name": "shot", "position": [-51.237, 50, -61.237], "rotation": [30, 45, 0],
                        "camera": { "enabled": false, "orthographicSize": 17.8 } } ] })");
    player.Play();
    Frames();
    EXPECT_THAT(Centre(), IsAt({}));
    Frames(1, 0.5);
    // Half of the one second of fade-in has passed, so the view is halfway to the shot, whose line
    // of sight meets the ground at {10, 0, 0}.
    EXPECT_THAT(Centre(), IsAt({5, 0, 0}));
    RunFor(3);
    EXPECT_THAT(Centre(), IsAt({10, 0, 0}));
    // The shot's size of 17.8 is 5 + 20 * 0.8 * 0.8, so the zoom is left at 0.8.
    EXPECT_NEAR(Cam().GetZoom(), 0.8f, 1e-4);
    EXPECT_TRUE(PlayerHasControl());
}

}
