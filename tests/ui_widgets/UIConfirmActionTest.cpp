/*
 * Checks how a dragged map object is confirmed, flipped, stored or given up, either by a row of
 * bubbles beside it or by a window. Start builds the map and the window, Moved carries an entity
 * and lets go, and the drag stays open until a button answers it. Row and TapButton then read and
 * press the bubbles by their sprites. The later tests cover where the row may stand on the screen
 * and what storing does to the entity, its children and the drag.
 */
#include "ui_widgets/placement/UIConfirmAction.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "core/ExIcons.h"
#include "entities/construction/EntityBuilder.h"
#include "services/ads/BannersVostek.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"
#include "ui_widgets/guide/UITutorialInterface.h"

namespace {

// Three units apart along x, so an entity of size 1 that was moved to Target no longer covers
// Origin.
const Vector3 Origin{0.5f, 0, 0.5f}, Target{3.5f, 0, 0.5f};

bool Nowhere(IMapObject&, Node&) { return false; }
// A handler for Map::BeforeDragCancel; it answers through the reference.
void Veto(bool& allowed, bool) { allowed = false; }

class UIConfirmActionTest : public MapObjectTest {
protected:
    // The members are pasted in after a comma, so they have to be bare JSON pairs. An empty text
    // leaves that comma trailing, and the reader has to accept it.
    void Start(std::string_view members = "") {
        // Three kinds that differ in what storing depends on: the mill is storeable and sold for
        // 30 coins, the relic is storeable but has no shop pack, and the well has a pack but is
        // not storeable.
        Kind("mill", R"("Storeable": true)", R"({ "level": 1, "Item": { "coins": 30 } })");
        Kind("relic", R"("Storeable": true)", "");
        Kind("well", R"("Storeable": false)", "{ \"level\": 1 }");
        StartOnMap(R"({ "use": "services/Bubbles" }, )" +
                   TestInterface::Alone(Format(R"({ "use": "windows/ConfirmAction",
                       "parts": [{ "is": "UIConfirmAction", {0} }] }, { "use": "windows/Dialog" }, { "use": "windows/Guide" })",
                                               members)));
        TestInterface::Settle();
    }
    void Kind(std::string_view name, std::string_view map, std::string_view packs) {
        EntityKind(name, Format(R"({ "prefab": { "use": "world/Standing" },
            "components": { "MAP": { "Size": [1, 1, 1], {0} }, "SHOP": { "shopPacks": [{1}] } } })",
                                map, packs));
    }
    // Letting go does not end the drag; it leaves the entity waiting for an answer. The 0.6 s give
    // the buttons time to come.
    static EntityBase& Moved(EntityBase& entity, Vector3 to = Target) {
        Carry(entity, to);
        WorldTouches::Release();
        RunFor(0.6);
        return entity;
    }

    static std::vector<Icons> Row(const EntityBase& entity) {
        std::vector<Icons> row;
        // Each find goes to the front, so the result runs against the order of GetBubbles. A
        // bubble with another sprite, such as the clock that one test adds, is left out.
        for (BubbleIcon* bubble : Bubbles::GetBubbles<BubbleIcon>(entity.GetBubbleNode()))
            for (const Icons& icon : {Icons::ok, Icons::flip, Icons::storage, Icons::cancel})
                if (bubble->GetSprite() == ExIcons::GetSprite(icon)) row.insert(row.begin(), icon);
        return row;
    }
    // Leaves the loop with the first match, because the tap may remove the very bubbles it walks
    // over. FAIL ends this helper but not the test that called it.
    static void TapButton(const EntityBase& entity, const Icons& icon) {
        for (BubbleIcon* bubble : Bubbles::GetBubbles<BubbleIcon>(entity.GetBubbleNode()))
            if (bubble->GetSprite() == ExIcons::GetSprite(icon))
                return TapWidget(*bubble->GetObject().FindChild("body/face"));
        FAIL() << "No such button";
    }
    // The first Settle lets the dialog come up before its button is looked for, the second lets
    // the answer take effect.
    static void Answer(std::string_view button) {
        TestInterface::Settle();
        TapWidget(button);
        TestInterface::Settle();
    }
    static size_t Stored(std::string_view kind) {
        // Kind has to be qualified here: the three-argument Kind of this class hides the inherited
        // one.
        return Entities().GetEntitiesInStorage(EntityTest::Kind(kind).id).size();
    }
};

TEST_F(UIConfirmActionTest, BubblesFlipAcceptAndCancel) {
    Start();
    EntityBase& mill = Moved(Create("mill", Origin));
    const std::vector all{Icons::ok, Icons::flip, Icons::cancel};
    EXPECT_EQ(Row(mill), all);
    EXPECT_FALSE(UIConfirmAction::Instance()->IsOpened());

    TapButton(mill, Icons::flip);
    EXPECT_TRUE(ViewOf(mill).IsFlipped());
    // The row has to outlast a flip, which changes the view but does not answer the drag.
    RunFor(0.3);
    EXPECT_EQ(Row(mill), all);
    TapButton(mill, Icons::cancel);
    EXPECT_FALSE(Map::IsDragging());
    EXPECT_FALSE(ViewOf(mill).IsFlipped());
    // Place and flip are back at once, while the bubbles get a second to leave.
    EXPECT_EQ(StandingAt(Origin), &mill);
    RunFor(1);
    EXPECT_TRUE(Row(mill).empty());

    TapButton(Moved(mill), Icons::ok);
    EXPECT_FALSE(Map::IsDragging());
    // Reloading shows that the new place was saved, so the mill is looked up anew instead of
    // through the old reference.
    SaveAndReload();
    EXPECT_EQ(StandingAt(Target), &Find("mill"));
}

TEST_F(UIConfirmActionTest, APurchaseThatFindsNoPlaceCanOnlyBeGivenUp) {
    Start(R"("allowStorage": true)");
    Give("coins", 100);
    WorldTouches::LookAt({});
    WorldTouches::Tap({});
    // Added before the site is created, so no node is free for it from the start.
    Map::IsNodeAvailable.Add<&Nowhere>();
    Ref<EntityBuilder> site = EntityBuilder::CreateDraggable(EntityTest::Kind("mill"), true);
    RunFor(0.6);
    ASSERT_TRUE(site);
    // Storing is allowed and the mill is storeable, yet it is not offered for what is still being
    // bought.
    EXPECT_EQ(std::ranges::count(Row(*site), Icons::storage), 0);
    TapButton(*site, Icons::ok);
    // An ASSERT, because the tap on cancel below needs the row that belongs to a running drag.
    ASSERT_TRUE(Map::IsDragging());

    TapButton(*site, Icons::cancel);
    EXPECT_FALSE(Map::IsDragging());
    EXPECT_FALSE(site);
    // The price of 30 was not kept: 100 coins before, 100 after.
    EXPECT_EQ(Count("coins"), 100);
}

TEST_F(UIConfirmActionTest, ADragAlwaysKeepsItsWayOut) {
    Start();
    EntityBase& mill = Moved(Create("mill", Origin));
    // Puts a second group of bubbles on the same node. Row does not count the clock, so 3 means
    // that the buttons survived it.
    ExBubbleIcon::Icon(mill.GetBubbleNode()->GroupAdd("ind"), ExIcons::GetSprite(Icons::time));
    EXPECT_EQ(Row(mill).size(), 3) << "a newer group";

    Map::Instance()->DragAccept(false);
    // No frame runs between the accept and the new drag, so the old row is still on its way out.
    // Its end must not take the new buttons along, nor may both rows remain: 3, not 0 or 6.
    Map::Instance()->StartDrag(&ViewOf(mill));
    RunFor(1);
    EXPECT_EQ(Row(mill).size(), 3) << "picked up again while the last row was leaving";
}

TEST_F(UIConfirmActionTest, TheRowStaysInReachAndOffItsObjectAtEveryEdge) {
    Start();
    EntityBase& mill = Moved(Create("mill", Origin));
    const Rect room = Rect::Between({150, 160}, {1450, 710});
    // Only the first point lies inside the room. The others are past its edges, some far off, so
    // the row has to be pushed back in and still keep 70 from the object.
    for (Vector2 seenAt : {Vector2(800, 700), {10, 880}, {1590, 450}, {1500, -200}, {800, 3000}}) {
        mill.ViewGameObject()->SetPosition(GameCamera::PointScreen2World(seenAt));
        Frames();
        for (BubbleIcon* bubble : Bubbles::GetBubbles<BubbleIcon>(mill.GetBubbleNode())) {
            const Vector2 button = CenterOf(*bubble->GetObject().FindChild("body/face"));
            EXPECT_TRUE(room.Contains(button)) << seenAt.x << ", " << seenAt.y;
            EXPECT_GT(glm::distance(button, seenAt), 70) << seenAt.x << ", " << seenAt.y;
        }
    }
    // Holding the row in place runs every frame, so it must not allocate once it has settled.
    EXPECT_EQ(AllocationsIn([] { Frames(5); }), 0);

    mill.ViewGameObject()->SetPosition(GameCamera::PointScreen2World({800, 600}));
    // A banner of 100 takes room at the top: the limit for the buttons falls from 710 to below
    // 620.
    BannersVostek::OnShown(100);
    Frames();
    for (BubbleIcon* bubble : Bubbles::GetBubbles<BubbleIcon>(mill.GetBubbleNode()))
        EXPECT_LT(CenterOf(*bubble->GetObject().FindChild("body/face")).y, 620) << "below a banner";
    TapButton(mill, Icons::cancel);
    EXPECT_FALSE(Map::IsDragging());
}

TEST_F(UIConfirmActionTest, TheRowKeepsClearOfWhatTheGuideSays) {
    Start();
    EntityBase& mill = Moved(Create("mill", Origin));
    UITutorialInterface::Show("Put it where you like!", {}, UITutorialInterface::TutorialPosition::BottomLeft);
    TestInterface::Settle();
    const Rect panel = UITutorialInterface::Covered();
    // Without a panel of real size the checks below would pass on an empty rectangle.
    ASSERT_GT(panel.width, 300);
    // Puts the mill 100 off the panel's middle, where the row would otherwise be likely to touch
    // the text.
    mill.ViewGameObject()->SetPosition(GameCamera::PointScreen2World(panel.Center() - Vector2(0, 100)));
    Frames();
    for (BubbleIcon* bubble : Bubbles::GetBubbles<BubbleIcon>(mill.GetBubbleNode()))
        EXPECT_FALSE(panel.Contains(CenterOf(*bubble->GetObject().FindChild("body/face"))));
    TapButton(mill, Icons::cancel);
    EXPECT_FALSE(Map::IsDragging());
}

TEST_F(UIConfirmActionTest, TheWindowAsksAndItsClosingLeavesTheDrag) {
    Start(R"("useConfirmationBubbles": false, "allowStorage": true)");
    EntityBase& mill = Moved(Create("mill", Origin));
    EXPECT_EQ(TextOf("ConfirmAction/question"), "Place it here?");
    // With the bubbles switched off for confirming, ok and cancel move to the window and the row
    // keeps the rest.
    EXPECT_EQ(Row(mill), (std::vector{Icons::flip, Icons::storage}));

    TestInterface::PressBack();
    EXPECT_FALSE(UIConfirmAction::Instance()->IsOpened());
    EXPECT_TRUE(Map::IsDragging());

    // Closing the window answered nothing, so a tap on the waiting mill brings the question back.
    WorldTouches::Tap(Target);
    TestInterface::Settle();
    TapWidget("ConfirmAction/cancel");
    EXPECT_EQ(StandingAt(Origin), &mill);

    Moved(mill);
    TapWidget("ConfirmAction/confirm");
    EXPECT_FALSE(Map::IsDragging());
    EXPECT_FALSE(UIConfirmAction::Instance()->IsOpened());
    EXPECT_EQ(StandingAt(Target), &mill);
}

TEST_F(UIConfirmActionTest, OnlyWhatWasBoughtAndMayBeStoredOffersIt) {
    Start(R"("allowStorage": true)");
    struct Case {
        const char* kind;
        bool isTemporary, offered;
    };
    for (auto [kind, isTemporary, offered] :
         {Case{"mill", false, true}, {"mill", true, false}, {"relic", false, false}, {"well", false, false}}) {
        EntityBase& entity = Create(kind, Origin);
        entity.SetTemporary(isTemporary);
        Map::Instance()->StartDrag(&ViewOf(entity));
        // The bool is compared as a number, so an offer means exactly one storage button. The row
        // is read right after StartDrag, without a frame between.
        EXPECT_EQ(std::ranges::count(Row(entity), Icons::storage), offered) << kind;
        // The drag has to end before the entity goes, and the entity before the next kind is
        // created on the same spot.
        Map::Instance()->DragCancel(true);
        entity.Destroy();
    }
}

TEST_F(UIConfirmActionTest, StoringAsksFirstAndTakesTheChildrenAlong) {
    Start(R"("allowStorage": true)");
    EntityBase& mill = Create("mill", Origin);
    TapButton(Moved(mill), Icons::storage);
    EXPECT_TRUE(Map::IsDragging());
    // Declining to store still ends the drag, and the mill stays where it was carried.
    Answer("Dialog/RedButton");
    EXPECT_FALSE(Map::IsDragging());
    EXPECT_EQ(StandingAt(Target), &mill);

    TapButton(Moved(mill, Origin), Icons::storage);
    // The child joins while the dialog is already open and stands well away from the mill, so it
    // is found by its parent and not by its place.
    Create("well", {-5.5f, 0, 0.5f}).SetParent(&mill);
    // Storing has to end the drag even when a handler forbids cancelling it.
    Map::BeforeDragCancel.Add<&Veto>();
    Answer("Dialog/Button");
    EXPECT_FALSE(Map::IsDragging());
    SaveAndReload();
    EXPECT_TRUE(Entities().GetEntities().empty());
    EXPECT_EQ(Stored("mill"), 1);
    EXPECT_EQ(Stored("well"), 1);
}

TEST_F(UIConfirmActionTest, WhatItsCancelDestroysIsNotStored) {
    Start(R"("allowStorage": true)");
    EntityBase& mill = Create("mill", Origin);
    // This drag brings its own callback, which destroys the mill. Storing runs it, so nothing may
    // be left to put away, and the mill must not be touched afterwards.
    ViewOf(mill).StartDrag({}, {&mill, [&] { mill.Destroy(); }});
    RunFor(0.6);
    TapButton(mill, Icons::storage);
    Answer("Dialog/Button");
    EXPECT_EQ(Stored("mill"), 0);
}

}
