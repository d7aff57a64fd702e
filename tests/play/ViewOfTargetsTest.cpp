/*
 * Checks where things end up on the screen after taps, drags and turns of the device. World
 * positions are turned into screen points and compared with the middle or with the rectangles of
 * widgets, so most touches are followed by a wait in which the camera and the windows come to
 * rest. Some tests run in landscape and portrait, since a place that is free in one may be covered
 * in the other. The last one follows a placement by drag, during which a tapped goal has to wait.
 */
#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "engine/draw/Camera.h"
#include "engine/system/Screen.h"
#include "engine/ui/Frame.h"
#include "entities/producers/EntityAnimal.h"
#include "entities/producers/EntityProducer.h"
#include "entities/producers/EntityYard.h"
#include "play/PlayTest.h"
#include "support/TestLessons.h"
#include "support/WorldTouches.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/placement/RowInReach.h"
#include "windows/recipes/UIFeedBase.h"
#include "world/map/Map.h"

namespace {

using ViewOfTargets = PlayTest;

TEST_F(ViewOfTargets, ATapBringsTheCameraButNotWhereOneThingIsTappedAfterTheOther) {
    enum { Comes, Stays, LeavesSheet };
    const std::tuple<const char*, float, int> cases[] = {
        {"barn", 0.7f, Comes}, {"field", 0.2f, Comes},   {"stump", 0.2f, Comes},
        {"oak", 0.7f, Stays},  {"grocery", 0.8f, Stays}, {"grocery", 0.2f, LeavesSheet},
    };
    Launch(4);
    GameCamera& camera = *GameCamera::Instance();
    for (const auto& [name, height, expected] : cases) {
        SCOPED_TRACE(Format("{0} at {1}", name, height));
        const Vector3 place = NamedThings::Entity(name)->Position();
        const Vector3 aside = GameCamera::PointScreen2World(Vector2(Screen::Size()) * Vector2(0.4f, height));
        // Shifts the camera by the gap between the point it looks at and the wanted screen point.
        // The thing then lies two fifths across the screen and at the given height, whatever its
        // place in the world.
        camera.ShowInstant(place + GameCamera::PointCamera() - aside);
        Frames();

        const Vector2 before = WorldTouches::ScreenPoint(place);
        Play(Format("tap {0}\nwait 1.5", name));
        const Vector2 after = WorldTouches::ScreenPoint(place), middle = Vector2(Screen::Size()) / 2.f;
        // Half of the height divided by 4 is an eighth of it: on a screen 900 high, the thing may
        // lie up to 112 from the middle. Stays allows less than one pixel, and LeavesSheet asks
        // that it lies above the upper edge of the sheet.
        if (expected == Comes) EXPECT_LT(glm::distance(after, middle), middle.y / 4);
        else if (expected == Stays) EXPECT_LT(glm::distance(after, before), 1);
        else EXPECT_GT(after.y, Frame::Of(WidgetAt("Factory")).ScreenRect().Max().y);
        Tidy();
    }
}

TEST_F(ViewOfTargets, TheTimeThatFeedingTakesIsToldBesideTheYard) {
    Launch(4);
    for (int turn = 0; turn < 2; ++turn) {
        Play("turn\nwait 1.5\ngive cow_feed 1\ntap cow\nwait 1.5\ndrag FeedAnimal/milk cow\nwait 1.5");
        const Rect told = Frame::Of(WidgetAt("Progress")).ScreenRect();
        // The rectangle was taken once, and no cow of the yard may be under it, not just the one
        // that was tapped.
        for (const EntityAnimal* cow : Yard("cow_pasture").Units())
            EXPECT_FALSE(told.Contains(WorldTouches::ScreenPoint(cow->Position()))) << turn;
        // The cows must be done and emptied before the second round can feed them in the other
        // orientation.
        Play("back\nskip 900\nwait 1");
        Gather(Yard("cow_pasture"));
    }
}

TEST_F(ViewOfTargets, ABubbleBehindTheDisplayComesOutToWhereAFingerFindsIt) {
    for (Vector2Int size : {Vector2Int(1600, 900), Vector2Int(900, 1600)}) {
        SCOPED_TRACE(size.x);
        // Set before the launch, so that the game starts in this shape.
        Screen::SetSize(size);
        Launch(3);
        Play("look bakery\nwait 1");
        const BubbleNode& anchor = *The("bakery").GetBubbleNode();
        const Vector2 counter = Frame::Of(WidgetAt("money/coins")).ScreenRect().Center();
        // The way from the point the camera looks at to the ground under the coin counter. Looking
        // at the bubble's ground point less this way puts the bubble right behind the counter.
        const Vector3 way = GameCamera::PointScreen2World(counter) - GameCamera::PointCamera();
        WorldTouches::LookAt(GameCamera::PointFlattenHeight(anchor.GetObject().Position()) - way);
        RunFor(1);
        // Makes sure that the bubble starts out covered; otherwise the tap below would prove
        // nothing.
        ASSERT_LT(glm::distance(WorldTouches::ScreenPoint(anchor.GetObject().Position()), counter), 5);

        const double bread = Count("bread");
        WorldTouches::Tap(anchor.GroupGetActive()->GetBubbles().at(0)->GetObject().ToWorld({0, 0.66f, 0}));
        RunFor(1);
        EXPECT_EQ(Count("bread"), bread + 1);
    }
}

TEST_F(ViewOfTargets, AfterASweepTheMapMovesOnToTheNextField) {
    Launch(4);
    Harvest();
    Play("tap field\nwait 1.5");
    for (int sown = 0; UIFeedBase::CurrentFeedWindow(); ++sown) {
        // The loop ends when the feed window closes after the last field. This bound stops it if
        // the window never does.
        ASSERT_LT(sown, 20);
        // Read anew in each round, because the target changes with the sowing and the map moves
        // along.
        const Vector2 next = WorldTouches::ScreenPoint(UIFeedBase::CurrentFeedWindow()->Target()->Position());
        EXPECT_LT(glm::distance(next, Vector2(Screen::Size()) / 2.f), 20);
        Play(Format("drag Produce/wheat {0} {1}\nwait 1.5", next.x, next.y));
    }
}

TEST_F(ViewOfTargets, ASheetLeavesItsBuildingInViewAlsoWhenTheScreenIsTurned) {
    Launch(4);
    Play("tap bakery\nwait 1\ntap bakery\nwait 1.5");
    auto& sheet = Frame::Of(WidgetAt("Factory"));
    for (int turn = 0; turn < 2; ++turn) {
        Play("turn\nwait 1.5");
        const float height = GameCamera::GetCamera()->WorldToScreen(The("bakery").Position()).y;
        // Heights grow upwards, so the building must be above the sheet and below the top tenth of
        // the screen.
        EXPECT_GT(height, sheet.ScreenRect().Max().y);
        EXPECT_LT(height, float(Screen::Size().y) * 0.9f);
    }
}

TEST_F(ViewOfTargets, WhoTurnsTheScreenDuringTheGreetingStillSeesHisFarmFromTheUsualLevel) {
    // Must be set before the launch, which then begins with the greeting.
    TestLessons::arePlayed = true;
    Launch();
    ASSERT_TRUE(RunUntil([] { return FindWidget("Guide/next"); }, 10));
    const GameCamera& camera = *GameCamera::Instance();
    for (const char* touches : {"wait 1", "turn\nwait 1.5", "turn\nwait 1.5"}) {
        Play(touches);
        EXPECT_EQ(camera.GetZoom(), camera.GetZoomValue(GameCamera::ZoomLevel::Normal));
    }
}

TEST_F(ViewOfTargets, ARefusedPlaceIsToldBesideTheButtonsOfThePlacement) {
    Screen::SetSize({900, 1600});
    Launch(4);
    Play("look @-9,-14\ntap MainDisplay/shop\nwait 1\ndrag Shop/chicken_coop @-10,-12\nwait 1");
    for (Vector2Int step : {Vector2Int(-10, -9), Vector2Int(-10, -6), Vector2Int(-12, -4)}) {
        Play(Format("wait 4\ndrag chicken_coop @{0},{1}\nwait 0.5", step.x, step.y));
        ASSERT_TRUE(SoaringText::Instance()->IsActive());
        const Rect buttons = RowInReach::Covered();
        // An empty rectangle overlaps nothing, so without this the next check could pass with no
        // buttons there.
        EXPECT_GT(buttons.width, 0);
        EXPECT_FALSE(Frame::Of(WidgetAt("FloatingMessage/plate")).ScreenRect().Overlaps(buttons)) << step.y;
    }
}

TEST_F(ViewOfTargets, ACafeWithoutRoomStaysInTheDragAndAGoalThatIsTappedComesAfterIt) {
    Launch(4);
    Play("tap MainDisplay/shop\nwait 1\ndrag Shop/cafe @-6,-5 1\nwait 0.5");
    ASSERT_TRUE(Map::IsDragging()) << "on the pavement beside the order board";
    Play("tap quests/Button\nwait 1");
    EXPECT_TRUE(Map::IsDragging());
    // The tap on the goal is kept, not lost: nothing opens during the drag, and its window is
    // there once going back has ended it.
    EXPECT_FALSE(FindWidget("Quest/closeButton"));
    Play("back\nwait 1");
    EXPECT_FALSE(Map::IsDragging());
    EXPECT_TRUE(FindWidget("Quest/closeButton"));
}

}
