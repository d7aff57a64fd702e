/*
 * Plays through feeding and collecting at a yard of three goats: the pen is tapped, a tile is
 * dragged over the animals, and jobs, items and open windows are compared with what is expected.
 * The fixture puts the goats where a finger can find them, MakeReady and MakeBusy set their state
 * without feeding, and Sweep and Serve do the dragging. Handlers hooked to the game's events write
 * into the variables at the top, where the tests read them. The rest covers buying missing feed,
 * full storage, closing the paired windows and an empty yard.
 */
#include "camera/GameCamera.h"
#include "economy/boosters/VIP.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/system/Screen.h"
#include "engine/ui/Group.h"
#include "entities/producers/EntityYard.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/progress/UIProgressInterface.h"
#include "windows/recipes/UIFeedAnimalInterface.h"

using namespace TestInterface;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Handlers are given as template arguments and carry no state of their own, so what they hear is
// kept here. Nothing in these tests resets it; a new test that counts should not rely on starting
// from zero.
ItemList shortage;
Callback<> acceptShortage;
GUIController::ShopTarget shopTarget;
int upgradeRequests = 0, idleYards = 0;

// Keeps the accept callback instead of calling it, so that a test can choose the moment of the
// purchase.
void NoteShortage(const ItemList& missing, Callback<> accept, Callback<>, const Item&) {
    shortage = missing;
    acceptShortage = accept;
}
void NoteShop(const GUIController::ShopTarget& target) { shopTarget = target; }
void NoteUpgradeRequest() { ++upgradeRequests; }
void NoteIdleYard() { ++idleYards; }

// Three goats that stand still in a row across the screen; each makes curd of hay in 100 s.
class AnimalWindow : public MapObjectTest {
protected:
    AnimalWindow() {
        ItemKind("hay", "goods", R"("BasicPrice": 20, "icon": "cow_feed")");
        ItemKind("curd", "goods", R"("icon": "milk")");
        EntityKind("animals/goat",
                   R"({ "behaviour": "EntityAnimal", "prefab": { "use": "village/cow", "unit": { "Speed": 0 } },
            "components": { "MAP": { "Size": [1, 1, 1], "FocusOnTap": false },
                            "JOB": { "RecipeList": [{ "Item": "curd", "Components": { "hay": 1 }, "Time": 100 }] } } })");
        EntityKind("yards/pen",
                   R"({ "behaviour": { "is": "EntityYard", "unitType": "goat", "minUnits": 3, "maxUnits": 3 },
            "prefab": "village/cow_pasture", "components": { "MAP": { "Size": [4, 1, 4] } } })");
        // One level takes 12.5 percent off: 100 s become 87.5, which the timers show as 87 and the
        // progress window as 13 saved.
        Data("settings/VIP.json", R"({
            "Bonuses": [{ "is": "DecorBonusAbility", "name": "quick", "singleDecorPercent": 12.5, "maxPercent": 60 }],
            "Settings": [{ "BoosterType": "ReduceAnimalTime", "Bonuses": ["quick"] }] })");
        // Yard and animal are linked to the same window, so a tap on either leads to it.
        StartOnMap(Alone(R"({ "use": "windows/FeedAnimal" }, { "use": "windows/Progress" })") + R"(,
            { "use": "services/Bubbles" }, { "use": "services/Pricing" },
            { "entityGUIManager": { "BehaviourLinks": [{ "Behaviour": "EntityYard", "Type": "UIFeedAnimalInterface" },
                                                       { "Behaviour": "EntityAnimal", "Type": "UIFeedAnimalInterface" }] } })");
        Create("pen");
        Settle();
        // The goats go to (-1.2, 0, 1.2), the origin and (1.2, 0, -1.2). This fixes the points
        // that Sweep passes over, and a speed of 0 keeps them there.
        for (int i = 0; i < 3; ++i) Goat(i).SetViewObjectWorldPosition(Vector3(1, 0, -1) * float(i - 1) * 1.2f);
        Payment::OnConfirmationRequested.Add<&NoteShortage>();
    }

    static EntityYard& Pen() { return Find<EntityYard>("pen"); }
    static EntityAnimal& Goat(int index) { return *Pen().Units()[size_t(index)]; }
    // Gives the full length of each job, not the time left, and 0 for a goat without one. A goat
    // fed 21 s ago still counts as 100.
    static std::vector<int> Timers() {
        std::vector<int> timers;
        for (const ComponentJobQueueData* queue : Pen().Jobs())
            timers.push_back(queue->GotJob() ? queue->GetCurrentJob()->Length() : 0);
        return timers;
    }
    static void MakeReady(int index) { Goat(index).Jobs()->SetDrop({Stack("curd", 1)}); }
    // Adds the job directly, so no hay is used up.
    static void MakeBusy(int index, int seconds) { Goat(index).Jobs()->AddJob(seconds, ItemId("curd"), 1); }

    static void TapPen() {
        WorldTouches::LookAt(Pen().Position());
        // The goats' row runs along (1, 0, -1). The tap is moved at a right angle to it, so it
        // meets the yard and not a goat.
        WorldTouches::Tap(Pen().Position() - Vector3(1.5f, 0, 1.5f));
        RunFor(1);
    }
    // A null product stands for the basket; feed is found by what it makes, so the hay tile is
    // asked for with curd.
    static DragItemPrefab& Tile(const ItemData* product) {
        return *UIFeedBase::GetItemObject(product, false)->GetComponent<DragItemPrefab>();
    }
    static DragItemPrefab& Basket() { return Tile(nullptr); }
    static DragItemPrefab& Hay() { return Tile(Stack("curd", 1).Data()); }

    // The finger stays down.
    static void Sweep(DragItemPrefab& tile, std::initializer_list<int> goats) {
        // WorldTouches takes points in the world, so the tile's place on the screen is converted
        // first. The goats are aimed at 0.4 above their position.
        WorldTouches::Press(GameCamera::PointScreen2World(CenterOf(tile.GetObject())));
        for (int index : goats) WorldTouches::MoveTo(Goat(index).Position() + Vector3(0, 0.4f, 0));
    }
    static void Serve(DragItemPrefab& tile, std::initializer_list<int> goats) {
        Sweep(tile, goats);
        WorldTouches::Release();
    }
};

}

TEST_F(AnimalWindow, FeedsWaitsAndCollects) {
    EntityYard::OnIdle.Add<&NoteIdleYard>();
    Give("hay", 5);
    TapPen();
    EXPECT_THAT(OpenWindows(), ElementsAre("UIFeedAnimalInterface"));
    EXPECT_FALSE(Basket().Active());
    EXPECT_FALSE(FindWidget("FeedAnimal/components")) << "Only one picture of the hay, the one that can be dragged";
    // Goats 1 and 0 are passed twice and must be fed once: 5 hay less 3 leaves 2.
    Sweep(Hay(), {0, 1, 2, 1, 0});
    // Measured with the finger still down, so the drag itself must not allocate.
    EXPECT_EQ(AllocationsIn([] { Frames(5); }), 0u);
    WorldTouches::Release();
    EXPECT_THAT(Timers(), ElementsAre(100, 100, 100));
    EXPECT_EQ(Count("hay"), 2);
    EXPECT_THAT(OpenWindows(), ElementsAre("UIFeedAnimalInterface", "UIProgressInterface"));
    EXPECT_FALSE(Hay().Active());
    EXPECT_EQ(TextOf("FeedAnimal/prompt"), "They are eating");

    // One second more than the job of 100 s. With nobody eating any more, both windows close by
    // themselves.
    Pass(101);
    EXPECT_THAT(OpenWindows(), IsEmpty());
    SaveAndReload();
    // The positions set by the fixture are set again for the goats that the reload brings back.
    for (int i = 0; i < 3; ++i) Goat(i).SetViewObjectWorldPosition(Vector3(1, 0, -1) * float(i - 1) * 1.2f);
    TapPen();
    EXPECT_THAT(TextOf("FeedAnimal/prompt"), testing::HasSubstr("basket"));
    Serve(Basket(), {0, 1, 2});
    EXPECT_EQ(Count("curd"), 3);
    // The yard reports idle once, not once for each goat.
    EXPECT_EQ(idleYards, 1);
    EXPECT_TRUE(Hay().Active());
    EXPECT_THAT(OpenWindows(), ElementsAre("UIFeedAnimalInterface"));
}

TEST_F(AnimalWindow, OnlyTheHungryTakeFeed) {
    Give("hay", 5);
    MakeReady(0);
    MakeBusy(1, 500);
    TapPen();
    Serve(Hay(), {0, 1, 2});
    // The ready goat has no job, the busy one keeps its 500 and only the third is fed, so one hay
    // of five goes.
    EXPECT_THAT(Timers(), ElementsAre(0, 500, 100));
    EXPECT_EQ(Count("hay"), 4);
}

TEST_F(AnimalWindow, WhatLiesReadyComesBeforeTheFeedThatWasDraggedLast) {
    Give("hay", 3);
    TapPen();
    Serve(Hay(), {0, 1, 2});
    PressBack();
    RunFor(1);
    // Leaves one goat of each state: 0 ready, 1 hungry, 2 still eating. Hay was dragged last and
    // could be used again, yet the basket has to be suggested.
    for (int index : {0, 1}) Goat(index).Jobs()->ClearJobs();
    MakeReady(0);
    TapPen();
    EXPECT_THAT(TextOf("FeedAnimal/prompt"), testing::HasSubstr("basket"));
}

TEST_F(AnimalWindow, APaleTileSaysWhatCanBeDoneWithTheOther) {
    // No hay is given and no goat is ready, so the basket has nothing to collect and its tap
    // points to feeding.
    TapPen();
    TapWidget(Basket().GetObject());
    EXPECT_THAT(TextOf("FeedAnimal/prompt"), testing::HasSubstr("hungry"));
    PressBack();
    for (int goat : {0, 1, 2}) MakeReady(goat);
    TapPen();
    TapWidget(Hay().GetObject());
    EXPECT_THAT(TextOf("FeedAnimal/prompt"), testing::HasSubstr("basket"));
}

TEST_F(AnimalWindow, ADragAlsoFeedsTheGoatsOfAnotherPen) {
    Give("hay", 5);
    const auto& other = Create<EntityYard>("pen", {8, 0, 8});
    TapPen();
    EntityAnimal& neighbour = *other.Units().front();
    // The other pen stands at (8, 0, 8); its goat is brought over to where the same drag can reach
    // it.
    neighbour.SetViewObjectWorldPosition({3, 0, 3});
    Sweep(Hay(), {0});
    WorldTouches::MoveTo(neighbour.Position() + Vector3(0, 0.4f, 0));
    WorldTouches::Release();
    EXPECT_TRUE(neighbour.Jobs()->GotJob());
    // One hay for each of the two goats, 5 less 2.
    EXPECT_EQ(Count("hay"), 3);
}

TEST_F(AnimalWindow, MissingFeedIsBoughtOnceForAll) {
    Give("hay", 1);
    Give("gems", 5);
    VIP::BoosterAddLevel(BoosterType::ReduceAnimalTime);
    TapPen();
    Serve(Hay(), {0, 1, 2});
    // The only hay goes to the first goat; the other two wait for the purchase.
    EXPECT_THAT(Timers(), ElementsAre(87, 0, 0));
    RunFor(0.3);
    EXPECT_GT(WidgetAt<Group>("Progress/saved").Alpha(), 0);
    EXPECT_EQ(TextOf("Progress/saved"), "-13s");
    // Both hungry goats are put into one request, a single entry with a count of 2.
    ASSERT_EQ(shortage.size(), 1u);
    EXPECT_EQ(shortage.front().Count(), 2);

    // The window is closed before the purchase is accepted. The two goats must still be fed, and
    // the window must not come back.
    PressBack();
    acceptShortage();
    EXPECT_THAT(Timers(), ElementsAre(87, 87, 87));
    EXPECT_EQ(Count("gems"), 3);
    EXPECT_THAT(OpenWindows(), IsEmpty());
}

TEST_F(AnimalWindow, AFullBarnIsAskedOnceAndKeepsTheProductWaiting) {
    PlayerItems::Storage::OnUpgradeRequested.Add<&NoteUpgradeRequest>();
    // 99 hay leave room for just one curd.
    Give("hay", 99);
    for (int goat : {0, 1, 2}) MakeReady(goat);
    TapPen();
    Sweep(Basket(), {0, 1, 2});
    // The finger rests on a goat whose curd does not fit; neither that nor the goat before it may
    // ask a second time.
    RunFor(0.5);
    EXPECT_EQ(upgradeRequests, 1);
    WorldTouches::Release();
    EXPECT_EQ(Count("curd"), 1);
    EXPECT_TRUE(Goat(1).Jobs()->GotDrop());

    // A lesson waits for it.
    ComponentJobQueueData::NeedsNoRoom.Add<[](const ComponentJobQueueData&) { return true; }>();
    // With the room check lifted, the two that were refused are collected past the limit and no
    // new request is made.
    Serve(Basket(), {1, 2});
    EXPECT_EQ(Count("curd"), 3);
    EXPECT_EQ(upgradeRequests, 1);
}

TEST_F(AnimalWindow, AJobThatEndsLeavesTheDragAlone) {
    Give("hay", 5);
    MakeBusy(2, 20);
    TapPen();
    Sweep(Hay(), {0});
    // The job of 20 s ends while the finger is down. That changes the tiles' state, but the hay
    // must stay in hand for goat 1.
    Pass(21);
    WorldTouches::MoveTo(Goat(1).Position() + Vector3(0, 0.4f, 0));
    WorldTouches::Release();
    EXPECT_THAT(Timers(), ElementsAre(100, 100, 0));
    EXPECT_TRUE(Basket().Active());
    EXPECT_THAT(OpenWindows(), ElementsAre("UIFeedAnimalInterface", "UIProgressInterface"));
}

TEST_F(AnimalWindow, ClosesTogetherWithTheProgressWindow) {
    MakeBusy(0, 50);
    MakeBusy(1, 500);
    // Whichever of the two is closed takes the other along.
    for (const char* button : {"FeedAnimal/close", "Progress/close"}) {
        TapPen();
        ASSERT_EQ(OpenWindows().size(), 2u);
        TapWidget(button);
        EXPECT_THAT(OpenWindows(), IsEmpty()) << button;
        // The mark of a paired window has to go too, or it would stick to the progress window when
        // that is opened alone.
        EXPECT_FALSE(GUIManager::GetWindow<UIProgressInterface>()->Has(WindowSettings::Secondary));
        Settle();
    }

    // Both come back for the goat that is still eating.
    Give("gems", 2);
    TapPen();
    // Ends one of the two jobs, so one goat is ready and the other keeps the progress window
    // needed.
    TapWidget("Progress/one");
    Settle();
    EXPECT_TRUE(Basket().Active());
    EXPECT_THAT(OpenWindows(), ElementsAre("UIFeedAnimalInterface", "UIProgressInterface"));
}

TEST_F(AnimalWindow, OnAnUprightScreenTheYardComesOutFromBehindBothWindows) {
    Screen::SetSize({900, 1600});
    Settle();
    MakeBusy(0, 50);
    const Vector3 upTheScreen(1, 0, 1);
    // Looks 8.5 units past the pen, so that it starts low on the screen, where the windows will
    // cover it.
    WorldTouches::LookAt(Pen().Position() + upTheScreen * 8.5f);
    const float before = WorldTouches::ScreenPoint(Pen().Position()).y;
    WorldTouches::Tap(Pen().Position() - upTheScreen * 1.5f);
    RunFor(2);
    ASSERT_EQ(OpenWindows().size(), 2u);
    // Makes sure that the pen did start below the title; otherwise the next check would prove
    // nothing.
    EXPECT_LT(before, CenterOf("Progress/title").y);
    // Two units are half the side of the pen, so its lower part has to clear the title as well.
    EXPECT_GT(WorldTouches::ScreenPoint(Pen().Position() - upTheScreen * 2.f).y, CenterOf("Progress/title").y);
}

TEST_F(AnimalWindow, AnEmptyYardLeadsToTheShop) {
    // The loop below ends only because a destroyed goat leaves the yard's units.
    GUIController::CallShop.Add<&NoteShop>();
    while (!Pen().Units().empty()) Goat(0).Destroy();
    TapPen();
    EXPECT_THAT(OpenWindows(), IsEmpty());
    // std::get throws if the target holds another kind of value, so this checks the type as well
    // as the goat.
    EXPECT_EQ(std::get<EntityData*>(shopTarget), &Kind("goat"));
}
