/*
 * Lays footpaths and streets by finger: a piece is dragged from the shop, pulled by its handle or
 * extended by taps, and then confirmed or cancelled. Points being laid are unconfirmed until then,
 * so the tests compare the number of points, their types and the coins around each answer. Places
 * written as "@x,z" are positions on the ground.
 */
#include "camera/GameCamera.h"
#include "engine/draw/Camera.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "play/PlayTest.h"
#include "state/player/Player.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"
#include "town/roads/Highway.h"
#include "town/roads/Path.h"
#include "world/map/Map.h"

namespace {

class RoadsPlay : public PlayTest {
protected:
    static size_t CountOf(RoadBase& road) { return road.Points().size(); }
    // What is dragged from the shop hovers above the finger.
    static void Take(std::string_view road, std::string_view finger) {
        // The place is looked at first, so that it is on the screen when the drag from the shop
        // ends there.
        Play(Format("look {1}\ntap MainDisplay/shop\nwait 1\ndrag Shop/{0} {1}\nwait 1", road, finger));
    }
    // By the handle.
    static void Pull(RoadBase& road, Vector3 way) {
        // The pull starts at the middle of the handle's collider, and the way is given in units of
        // the world, so it doesn't depend on the size of the screen.
        const Vector3 from = road.GetObject().GetComponentBelow<BoxCollider>()->WorldBounds().center;
        WorldTouches::Drag(from, from + way, 1.5);
        RunFor(0.5);
    }
};

// Runs the same pull on a wide and on an upright screen.
class RoadsPlayOnScreen : public RoadsPlay, public testing::WithParamInterface<Vector2Int> {};

}

TEST_P(RoadsPlayOnScreen, AFootpathIsPulledAcrossTheStreet) {
    // The size is set before the launch, so the game starts on the screen that is being tested.
    Screen::SetSize(GetParam());
    Launch(6);
    Vector3 crossing{-0.5f, 0, 0};
    // The point is captured by reference, so each call uses the z that is set after the path has
    // been dropped. It gives the street's type at the crossing.
    auto Crossed = [&] { return Highway::Instance()->GetRoadPoint(crossing)->Type; };
    Path& footpath = *Path::Instance();
    const double coins = Count("coins");
    const size_t points = CountOf(footpath);
    // Cancelling comes first and has to leave everything as it was, or the price and the counts of
    // the second round would be off.
    for (const char* answer : {"cancel", "confirm"}) {
        Take("footpath", "@-3.5,-16.5");
        crossing.z = footpath.CurrentPoint()->PointToWorld().y;
        Pull(footpath, {6, 0, 0});
        // The pull lays six points, which makes two coins for each.
        EXPECT_EQ(TextOf("RoadEdit/price"), "12");
        EXPECT_EQ(Crossed(), RoadPointType::CrossTB);
        // Buildings rest meanwhile.
        Play("look bakery\ntap bakery\nwait 1");
        EXPECT_EQ(TestInterface::OpenWindows().size(), 1);
        Play(Format("tap RoadEdit/{0}\nwait 1", answer));
        const bool isLaid = answer == std::string_view("confirm");
        EXPECT_EQ(Count("coins"), coins - (isLaid ? 12 : 0));
        EXPECT_EQ(CountOf(footpath), points + (isLaid ? 6 : 0));
        // The street already shows a crossing while the path is only being laid. Cancelling has to
        // turn it back into a straight piece.
        EXPECT_EQ(Crossed(), isLaid ? RoadPointType::CrossTB : RoadPointType::LineUD);
    }
    LeaveFor(5);
    // The path is asked for anew, as the reference taken before leaving may not outlive the
    // return.
    EXPECT_EQ(CountOf(*Path::Instance()), points + 6);
    EXPECT_EQ(Crossed(), RoadPointType::CrossTB);
}

INSTANTIATE_TEST_SUITE_P(, RoadsPlayOnScreen, testing::Values(Vector2Int(1600, 900), Vector2Int(900, 1600)),
                         [](const auto& tested) { return tested.param.x > tested.param.y ? "Wide" : "Upright"; });

TEST_F(RoadsPlay, AStreetBeginsWhereItIsDropped) {
    Launch(8);
    Highway& street = *Highway::Instance();
    auto drop = [&](const char* finger) {
        Play(Format("look {0}\ntap MainDisplay/shop\nwait 1\ndown Shop/street\nmove {0}\nwait 1", finger));
        // The position is read before the finger is lifted, while there still is a dragged object.
        // It differs from the finger's place, because the piece hovers above it.
        const Vector3 shown = Map::DraggedObject()->GetSceneObject().Position();
        Play("up\nwait 1");
        return shown;
    };
    const Vector3 free = drop("@-13,-10");
    ASSERT_EQ(street.UnconfirmedPoints().size(), 1);
    EXPECT_EQ(street.CurrentPoint(), street.GetRoadPoint(free));
    Play("tap RoadEdit/cancel\nwait 1");

    // Free cells, but the nearest tile reaches into what stands beside them.
    drop("@8,-14");
    // A refused drop ends the editing by itself, so nothing has to be cancelled before the next
    // one.
    EXPECT_FALSE(street.IsEditMode());

    const Vector3 onRoad = drop("@-2,-19");
    ASSERT_TRUE(street.GetRoadPoint(onRoad));
    // A drop on an existing piece starts the editing there, but adds no point of its own.
    EXPECT_TRUE(street.IsEditMode() && street.UnconfirmedPoints().empty());
}

TEST_F(RoadsPlay, ABubbleBeforeOrBehindAHandleDoesNotHoldIt) {
    Launch(6);
    for (float behind : {-2.f, 2.f}) {
        Take("footpath", "@-3.5,-16.5");
        const Vector3 handle = Path::Instance()->GetObject().GetComponentBelow<BoxCollider>()->WorldBounds().center;
        SceneObject& bubble = Build(R"({ "layer": "Clicker", "parts": ["BoxCollider"] })");
        // The bubble is moved along the camera's line of sight, 2 units nearer or farther, so on
        // the screen it stays over the handle and the finger meets both.
        bubble.SetPosition(handle + GameCamera::GetCamera()->GetObject().Forward() * behind);
        Pull(*Path::Instance(), {6, 0, 0});
        EXPECT_EQ(TextOf("RoadEdit/price"), "12") << behind;
        Destroy(&bubble);
        Play("tap RoadEdit/cancel\nwait 1");
    }
}

TEST_F(RoadsPlay, ASecondFingerEndsThePull) {
    Launch(20);
    // The references are bound to the roads when the table is built, so it has to come after the
    // launch. The index says which of the road's handles is pulled.
    struct {
        const char *road, *place;
        RoadBase& points;
        size_t handle;
        Vector3 way;
    } cases[] = {{"footpath", "@-3.5,-16.5", *Path::Instance(), 0, {-2, 0, 0}},
                 // The first point that is laid hides this handle.
                 {"street", "@-14,-10", *Highway::Instance(), 1, {3, 0, 4}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.road);
        Take(c.road, c.place);
        const auto handles = c.points.GetObject().GetComponentsBelow<BoxCollider>();
        ASSERT_GT(handles.size(), c.handle);
        // Only the centre is kept, because the handle itself may be hidden as soon as the pull
        // begins.
        const Vector3 handle = handles[c.handle]->WorldBounds().center;
        WorldTouches::Press(handle);
        WorldTouches::MoveTo(handle + c.way, 0.5);
        // Counted while the first finger still pulls. More than one point shows that the pull
        // worked, or the comparison below would prove nothing.
        const size_t points = c.points.UnconfirmedPoints().size();
        EXPECT_GT(points, 1);
        Input::Press({100, 100}, 1);
        // The first finger goes 4 units farther while the second is down, and this must not lay
        // another point.
        WorldTouches::MoveTo(handle + c.way + AxisRight * 4.f, 0.5);
        Input::Release(1);
        WorldTouches::Release();
        EXPECT_EQ(c.points.UnconfirmedPoints().size(), points);
        Play("tap RoadEdit/cancel\nwait 1");
    }
}

TEST_F(RoadsPlay, AStreetIsTappedAndAPartOfItRemoved) {
    Launch(20);
    Highway& street = *Highway::Instance();
    const size_t points = CountOf(street);
    Take("street", "@-14,-10");
    Play("tap @-12.5,-5.5\ntap @-9.5,-5.5\nwait 0.5\ntap RoadEdit/confirm\nwait 1");
    // Three points: the one that was dropped and one for each tap.
    ASSERT_EQ(CountOf(street), points + 3);
    for (const char* answer : {"cancel", "confirm"}) {
        Play(Format("tap @-9.5,-5.5\nwait 1\ntap Roads/offer/Button\nwait 1\ntap ConfirmAction/{0}\nwait 1", answer));
        // Cancelling keeps all three new points, and confirming takes away only the tapped one,
        // which leaves two.
        EXPECT_EQ(CountOf(street), points + (answer == std::string_view("confirm") ? 2 : 3));
    }
    // With its neighbour gone, the point beside it has to take a new shape.
    EXPECT_EQ(street.GetRoadPoint({-12.5f, 0, -5.5f})->Type, RoadPointType::Top);

    // A load ends what was being laid.
    Take("footpath", "@-6,-16");
    ASSERT_TRUE(Path::Instance()->IsEditMode());
    Player::Current()->Save(true);
    Player::Current()->Load();
    // The load goes on over several frames, so the checks wait until it is over, for at most 30
    // seconds.
    ASSERT_TRUE(RunUntil([] { return Player::Current()->Loaded() && !Player::Current()->IsLoading(); }, 30));
    RunFor(1);
    EXPECT_FALSE(Path::Instance()->IsEditMode());
    EXPECT_TRUE(Path::Instance()->UnconfirmedPoints().empty());
    EXPECT_FALSE(FindWidget("RoadEdit"));
    // Only the unfinished footpath is dropped. The street that was confirmed earlier comes back
    // with the save.
    EXPECT_EQ(CountOf(street), points + 2);
}
