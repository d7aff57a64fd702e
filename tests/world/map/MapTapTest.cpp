/*
 * Checks which object a tap, a series of taps or a long press is meant for. Unhurried taps on one
 * spot step through whatever is stacked there, while two quick ones mean the same thing. A long
 * press picks an object up if it may be dragged and otherwise counts as a tap. The pauses between
 * touches therefore decide what a test covers.
 */
#include "MapTest.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleFill.h"
#include "engine/ui/Image.h"
#include "world/map/OnTapListener.h"

using WorldTouches::LongPressSeconds, WorldTouches::Press, WorldTouches::Release;
using MapTapTest = MapTest;

static const Vector3 Spot{0.5f, 0, 0.5f};

TEST_F(MapTapTest, RepeatedTapsStepThroughWhatIsStacked) {
    StartMap();
    // The tower stands one cell nearer on both axes and is tall enough to hide Spot, so it is hit
    // first. Field and fence follow in the order they were put down, and then the round starts
    // again.
    Crate &field = Put(Spot), &fence = Put(Spot), &tower = Put({-0.5f, 0, -0.5f}, {1, 2, 1});
    for (Crate* expected : {&tower, &field, &fence, &tower}) {
        WorldTouches::Tap(Spot);
        EXPECT_EQ(Map::CurrentSelected(), expected);
        // Long enough that the next tap is not taken for the second of a quick pair.
        RunFor(0.5);
    }
    EXPECT_EQ(tower.taps, 2);

    WorldTouches::Tap({3, 0, -3});
    EXPECT_EQ(Map::CurrentSelected(), nullptr);
}

TEST_F(MapTapTest, AColliderAndTheObjectUnderItTakeTurns) {
    StartMap();
    Crate& field = Put(Spot);
    auto& coin = Build<OnTapListener>(
        R"({ "layer": "Clicker", "position": [0.5, 0, 0.5], "parts": ["BoxCollider", "OnTapListener"] })");
    int coinTaps = 0;
    coin.onTap.Add({&coin, [&] { ++coinTaps; }});
    // The turns go coin, field, coin, which gives two taps to the coin and one to the field.
    for (int tap = 0; tap < 3; ++tap, RunFor(0.5)) WorldTouches::Tap(Spot);
    EXPECT_EQ(coinTaps, 2);
    EXPECT_EQ(field.taps, 1);
    EXPECT_EQ(Map::CurrentSelected(), &field) << "what is no map object leaves the selection alone";
}

TEST_F(MapTapTest, OnlyATapRightAfterOneOnTheSameSpotMeansWhatStandsBehind) {
    StartMap();
    Crate &field = Put(Spot), &tower = Put({-0.5f, 0, -0.5f}, {1, 2, 1});
    // Only the moved camera keeps the series going, since the same place in the world is tapped
    // again. The other events make the map forget it, and the tower in front is hit once more.
    const std::tuple<const char*, std::function<void()>, Crate*> cases[] = {
        {"the camera has moved", [] { WorldTouches::LookAt({2, 0, 0}); }, &field},
        {"long ago", [] { RunFor(11); }, &tower},
        {"another place", [] { WorldTouches::Tap({4, 0, -3}); }, &tower},
        {"a scroll", [] { WorldTouches::Drag(Spot, {4, 0, -3}); }, &tower},
        {"no room", [] { Items().StorageRequestUpgrade(ItemId("coins")); }, &tower},
    };
    for (const auto& [name, between, expected] : cases) {
        // A tap elsewhere ends the series left over from the previous case.
        WorldTouches::Tap({-4, 0, 3});
        WorldTouches::Tap(Spot);
        EXPECT_EQ(Map::CurrentSelected(), &tower) << name;
        between();
        WorldTouches::Tap(Spot);
        EXPECT_EQ(Map::CurrentSelected(), expected) << name;
    }
}

TEST_F(MapTapTest, TheSecondOfTwoQuickTapsMeansTheSameWhereverTheCameraHasGone) {
    StartMap();
    Crate &field = Put(Spot), &tower = Put({-0.5f, 0, -0.5f}, {1, 2, 1}), &other = Put({4.5f, 0, 0.5f});
    const std::pair<const char*, std::function<void()>> flights[] = {
        {"it rests", [] {}},
        {"it flies", [&] { GameCamera::Instance()->Show(other.Position()), RunFor(0.3); }},
        {"it has arrived", [&] { WorldTouches::LookAt(other.Position()); }},
    };
    for (const auto& [name, fly] : flights) {
        WorldTouches::LookAt(Spot);
        // Outlasts the memory of earlier taps, so that each round begins with the tower again.
        RunFor(11);
        // Taken once, before the camera moves, so both taps hit the same point on the screen.
        // After the flight the other crate is in view there, and it must not receive the second
        // tap.
        const Vector2 point = WorldTouches::ScreenPoint(Spot);
        tower.taps = 0;
        Tap(point);
        fly();
        Tap(point);
        EXPECT_EQ(tower.taps, 2) << name;
    }
    EXPECT_EQ(field.taps + other.taps, 0);
}

TEST_F(MapTapTest, TheSecondOfTwoQuickTapsLeavesAloneWhatLiesBelowAThingThatWasPickedUp) {
    StartMap();
    Crate& field = Put(Spot);
    for (int coin = 0; coin < 2; ++coin) {
        auto& listener = Build<OnTapListener>(
            R"({ "layer": "Clicker", "position": [0.5, 0, 0.5], "parts": ["BoxCollider", "OnTapListener"] })");
        // The capture refers to the built object and not to the loop's variable, so it stays valid
        // after the round. Each coin vanishes when tapped, which bares what lies below it to the
        // next tap.
        listener.onTap.Add({&listener, [&] { listener.GetObject().SetActive(false); }});
    }
    // With two coins and three quick taps, one tap is left over, and it must not fall through to
    // the field.
    for (int tap = 0; tap < 3; ++tap) WorldTouches::Tap(Spot);
    EXPECT_EQ(field.taps, 0);
    RunFor(0.5);
    WorldTouches::Tap(Spot);
    EXPECT_EQ(field.taps, 1) << "both coins are taken";
}

TEST_F(MapTapTest, ATapOnAChildReachesTheObjectUnlessThatIsUnclickable) {
    StartMap();
    Crate& crate = Put(Spot);
    // The cell no longer answers for the crate, so only the child's collider can lead a tap to it.
    crate.unclickableByNode = true;
    BuildUnder(&crate.GetObject(), R"({ "layer": "Clickable", "parts": ["BoxCollider"] })");
    crate.clickable = false;
    WorldTouches::Tap(Spot);
    EXPECT_EQ(Map::CurrentSelected(), nullptr);
    crate.clickable = true;
    WorldTouches::Tap(Spot);
    EXPECT_EQ(crate.taps, 1);
    EXPECT_EQ(Map::CurrentSelected(), &crate);
}

TEST_F(MapTapTest, RestrictedTapsNeitherSelectNorDeselect) {
    Map& map = StartMap();
    Crate &first = Put(Spot), &second = Put({2.5f, 0, 0.5f});
    WorldTouches::Tap(Spot);
    // Neither another crate nor empty ground may change the selection now, although an
    // unrestricted tap on empty ground would clear it.
    GameCamera::Block(&map, GameCamera::Restrictions::Clicks);
    WorldTouches::Tap(second.Position());
    WorldTouches::Tap({3, 0, -3});
    EXPECT_EQ(Map::CurrentSelected(), &first);
    EXPECT_EQ(second.taps, 0);
}

static void Forbid(IMapObject&, bool& allowed) { allowed = false; }

TEST_F(MapTapTest, ALongPressChargesAndPicksUp) {
    StartMap();
    Crate& crate = Put(Spot);
    Build(R"({ "use": "services/Bubbles" })");
    // Looked up afresh on each call, since the bubble appears only some time into the press and
    // goes away again.
    auto bubble = [&] { return crate.GetObject().GetComponentBelow<BubbleFill>(); };
    // The finger stays down after this call, and the waits below continue the same press until
    // Release.
    Press(Spot, 0.1);
    EXPECT_FALSE(bubble());
    ASSERT_TRUE(RunUntil(bubble));
    Image& fill = WidgetAt<Image>("longpress/fill");
    EXPECT_LT(fill.FillAmount(), 0.05f);
    ASSERT_TRUE(RunUntil(Map::IsDragging));
    // The charge must be full at the moment the drag begins; the bubble may linger a little after
    // that.
    EXPECT_EQ(fill.FillAmount(), 1);
    RunFor(0.5);
    EXPECT_FALSE(bubble());
    EXPECT_EQ(Map::DraggedObject(), &crate);
    Release();
    EXPECT_EQ(crate.taps, 0);
}

TEST_F(MapTapTest, ALongPressThatAFlightCutsShortLeavesNoBubble) {
    StartMap();
    Crate& crate = Put(Spot);
    Build(R"({ "use": "services/Bubbles" })");
    auto bubble = [&] { return crate.GetObject().GetComponentBelow<BubbleFill>(); };
    // Long enough for the bubble to show but too short to pick the crate up.
    Press(Spot, 0.6);
    ASSERT_TRUE(bubble());
    GameCamera::Instance()->Show(Spot);
    Release();
    // Time enough for a press that was still charging to show itself as a bubble or a late drag.
    RunFor(1);
    EXPECT_FALSE(bubble() || Map::IsDragging());
}

TEST_F(MapTapTest, AMapThatGoesTakesItsDragAlong) {
    StartMap();
    TheMap().StartDrag(&Put(Spot));
    // Drag and selection are read without a map, so they must be cleared when the map is
    // destroyed, or they would keep pointing at its crate.
    DestroyNow(&TheMap().GetObject());
    EXPECT_FALSE(Map::IsDragging() || Map::CurrentSelected());
}

TEST_F(MapTapTest, ALongPressThatMayNotPickUpIsATap) {
    StartMap(R"("dragUnlockCondition": { "is": "UnlockConditionLevel", "RequiredLevel": 2 })");
    Crate& crate = Put(Spot);
    auto expectTap = [&](const char* why) {
        // The crate is used for all the cases, so its taps are counted from here and not from
        // zero.
        int before = crate.taps;
        Press(Spot, LongPressSeconds);
        Release();
        Frames();
        EXPECT_FALSE(Map::IsDragging()) << why;
        EXPECT_EQ(crate.taps, before + 1) << why;
    };
    expectTap("still locked");
    // Each obstacle is lifted before the next is set up, so that a refusal has a single cause.
    Me().SetLevel(2);
    EXPECT_TRUE(TheMap().IsDragAvailable());
    crate.draggable = false;
    expectTap("not draggable");
    crate.draggable = true;
    Map::IsDragAllowed.Add<&Forbid>();
    expectTap("forbidden");
    Map::IsDragAllowed.Remove<&Forbid>();
    GameCamera::Block(&crate, GameCamera::Restrictions::Clicks);
    // Clicks are blocked in general and allowed again for this crate alone: it can be tapped but
    // not dragged away.
    GameCamera::Allow(&TheMap(), GameCamera::Restrictions::None, crate.GetSceneObject());
    expectTap("all that he is led to");
    GameCamera::Unblock(&crate);
    VisitFriend();
    expectTap("at a friend's");
}
