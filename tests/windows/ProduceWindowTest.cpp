/*
 * Tests the window that feeds producers by dragging tiles over them, and the base class it shares
 * with other feeding windows. A test places fields, taps one to open the window, then drags a tile
 * with Drop, or with Sweep, which holds the tile until LetGo. Jobs, stock and open dialogs then
 * show what the drag did. Many checks depend on that split, because payment, closing and postponed
 * updates happen at the release. Two small windows at the end stand for subclasses that supply
 * their own tiles or their own refresh.
 */
#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "core/language/Language.h"
#include "economy/boosters/BonusItem.h"
#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"
#include "engine/system/Screen.h"
#include "engine/ui/Image.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"
#include "windows/RecipeWindowTest.h"
#include "windows/recipes/UIProduceInterface.h"
#include "world/links/EntityGUIManager.h"

namespace {

// One receiver for several events; each test connects just the handler it needs, so the other
// counters stay at zero.
struct Listener : Object {
    void OnProgress(const GUIController::Jobs& jobs, bool) {
        // Cleared first, so the list holds the latest report alone and not a sum of several.
        heard.clear();
        for (ComponentJobQueueData* queue : jobs) heard.push_back(queue->Entity());
    }
    // Copies the targets while the event runs, because the window drops them afterwards. The cast
    // to a reference throws if a window of another family closes.
    void OnClosed(WindowBase& window) { heard = dynamic_cast<UIFeedBase&>(window).GetTargets(); }
    // Adds 1 for a cancelled drag and 0 for a finished one.
    void OnDragEnd(int, bool isCanceled) { cancellations += isCanceled; }
    void OnUpdate() { ++updates; }
    void OnStorageOffer(ItemStorage&) { ++storageOffers; }

    UIFeedBase::Entities heard;
    int cancellations = 0, updates = 0, storageOffers = 0;
};

class ProduceWindow : public RecipeWindowTest {
protected:
    // Three fields in a row across the screen.
    void StartWithFields() {
        Start();
        // b lies exactly between a and c, so a straight drag from a to c crosses it. The sweep
        // tests and the nearest-first orders depend on these positions.
        a = &Place("field", 0, 0), b = &Place("field", 2, -2), c = &Place("field", 4, -4);
    }
    // Puts a finished drop of 2 wheat in place without running a job. The harvest counts below are
    // multiples of this 2.
    static void Ripen(EntityProducer& field) { field.Jobs()->SetDrop({Stack("wheat", 2)}); }
    // The "start" group in a field's bubble marks it as touched by the drag but still unpaid.
    static bool WaitsForPayment(EntityBase& field) { return field.GetBubbleNode()->GroupFind("start"); }

    EntityProducer *a = nullptr, *b = nullptr, *c = nullptr;
    Owned<Listener> listener = Make<Listener>();
};

TEST_F(ProduceWindow, ASweepWaitsForTheTappedFieldAndSowsEachOnce) {
    StartWithFields();
    Give("wheat", 5);
    TapOn(*a);
    // The drag passes c but never the tapped field a, so it sows nothing, leaves the window open
    // and tells the player to begin with the marked field.
    Drop("wheat", {c});
    EXPECT_EQ(JobsOf(*c), 0);
    EXPECT_TRUE(Shown("Produce/close"));
    EXPECT_EQ(TextOf("FloatingMessage"), Language::Get("recipes_marked_first"));

    Sweep("wheat", {b});
    EXPECT_EQ(JobsOf(*b), 0);
    auto passOver = [](const EntityBase* field) {
        Input::Move(WorldTouches::ScreenPoint(field->Position()));
        Frames(2);
    };
    // Reaching a releases what this drag had already passed: a and b are sown together. c was
    // passed by the earlier drag, which no longer counts.
    passOver(a);
    EXPECT_EQ(std::tuple(JobsOf(*a), JobsOf(*b), JobsOf(*c)), std::tuple(1, 1, 0)) << "only this drag counts";
    // The second pass over b must not sow it again. Three fields take one seed each, so 5 - 3 = 2
    // wheat remain.
    for (const EntityBase* field : {b, c}) passOver(field);
    EXPECT_FALSE(Shown("Produce/close"));
    EXPECT_EQ(AllocationsIn([] { Frames(1, 0); }), 0);
    LetGo();
    EXPECT_FALSE(Window());
    EXPECT_EQ(Count("wheat"), 2);

    SaveAndReload();
    // Asks the world for its fields again instead of using a, b and c, which were set before the
    // reload.
    for (auto* field : Entities().GetEntities<EntityProducer>()) EXPECT_EQ(JobsOf(*field), 1);
}

TEST_F(ProduceWindow, AQuickSweepServesWhatItPassesBetweenTwoFramesAndWhereItEnds) {
    StartWithFields();
    Give("wheat", 9);
    for (int framesPerSecond : {20, 30}) {
        // Empties the fields so the second frame rate starts from the same state. Each round uses
        // 3 wheat, so 9 is enough for both.
        for (EntityProducer* field : {a, b, c}) field->Jobs()->ClearJobs();
        TapOn(*a);
        Sweep("wheat", {});
        const std::array way{Input::PointerPosition(), WorldTouches::ScreenPoint(a->Position()),
                             WorldTouches::ScreenPoint(c->Position())};
        // Twelve reports at 120 a second make a drag of a tenth of a second. At 20 frames a second
        // a frame follows every 6th report, at 30 every 4th, so several pointer positions fall
        // between two frames.
        constexpr int reportsPerSecond = 120, reports = 12;
        for (int report = 1; report <= reports; ++report) {
            // Runs from 0 to 2: below 1 on the way to a, above 1 from a to c. At 30 frames a
            // second, a is reached at report 6, between the frames after reports 4 and 8, so it is
            // served only if the path between frames is followed.
            const float share = 2 * float(report) / reports;
            Input::Move(share < 1 ? Lerp(way[0], way[1], share) : Lerp(way[1], way[2], share - 1));
            // The release comes before the last frame, which therefore sees the arrival at c and
            // the lifted finger together. c must still be served.
            if (report == reports) Input::Release();
            if (report % (reportsPerSecond / framesPerSecond) == 0) Frames(1, 1.0 / framesPerSecond);
        }
        RunFor(1);
        EXPECT_EQ(std::tuple(JobsOf(*a), JobsOf(*b), JobsOf(*c)), std::tuple(1, 1, 1)) << framesPerSecond;
    }
}

TEST_F(ProduceWindow, TheSheetSaysWhetherThereAreSeeds) {
    StartWithFields();
    Give("wheat", 1);
    TapOn(*a);
    EXPECT_THAT(TextOf("Produce/prompt"), testing::HasSubstr("marked field"));
    // Uses up the only seed, so the prompt changes from the instruction to what is missing. New
    // stock has to change it back while the window stays open.
    Drop("wheat", {a});
    EXPECT_EQ(TextOf("Produce/prompt"), "Missing: Wheat");
    Give("wheat", 1);
    Frames(2);
    EXPECT_THAT(TextOf("Produce/prompt"), testing::HasSubstr("marked field"));
}

TEST_F(ProduceWindow, FieldsThatLackSeedsArePaidTogetherAfterTheDrag) {
    StartWithFields();
    Give("wheat", 1), Give("gems", 10);
    TapOn(*a);
    // The single seed goes to a, the first field passed. b and c are only marked, so the drag is
    // not interrupted by a dialog.
    Sweep("wheat", {a, b, c});
    EXPECT_TRUE(a->IsWorking() && b->IsIdle() && c->IsIdle());
    EXPECT_TRUE(WaitsForPayment(*b) && WaitsForPayment(*c));

    LetGo();
    EXPECT_EQ(TestInterface::OpenWindows(), Names{"UIDialog"});
    // The marks go as soon as the dialog takes over the question of payment.
    EXPECT_FALSE(WaitsForPayment(*b));
    TapWidget("Dialog/Button");
    TestInterface::Settle();
    EXPECT_TRUE(b->IsWorking() && c->IsWorking());
    // Both missing seeds are priced as one stack of 2. They go straight into the fields, so no
    // wheat is left in stock.
    EXPECT_EQ(Count("gems"), 10 - GamePricing::ItemPrice(Stack("wheat", 2)));
    EXPECT_EQ(Count("wheat"), 0);
}

TEST_F(ProduceWindow, WhatALostFingerDidNotBuyCanBeSownWithTheNext) {
    StartWithFields();
    Give("wheat", 1);
    TapOn(*a);
    Sweep("wheat", {a, b, c});
    // A lost finger is no release: no dialog opens and the window stays. b and c must not remain
    // noted as served, or the next drag would skip them.
    Input::LoseFingers();
    RunFor(1);
    EXPECT_EQ(TestInterface::OpenWindows(), Names{"UIProduceInterface"});
    Give("wheat", 2);
    Drop("wheat", {b, c});
    EXPECT_TRUE(b->IsWorking() && c->IsWorking());
}

TEST_F(ProduceWindow, EachBoosterShortensItsOwnJobsHoweverTheyWerePaid) {
    // Set before the start. Crops get 50 percent off and goods 20, so a mix-up of the two boosters
    // would show in the lengths.
    Data("settings/VIP.json", R"({
        "Bonuses": [{ "is": "DecorBonusAbility", "name": "crops", "singleDecorPercent": 50, "maxPercent": 50 },
                    { "is": "DecorBonusAbility", "name": "goods", "singleDecorPercent": 20, "maxPercent": 20 }],
        "Settings": [{ "BoosterType": "ReducePlantsTime", "Bonuses": ["crops"] },
                     { "BoosterType": "ReduceRecipeTime", "Bonuses": ["goods"] }] })");
    StartWithFields();
    VIP::BoosterAddLevel(BoosterType::ReducePlantsTime);
    VIP::BoosterAddLevel(BoosterType::ReduceRecipeTime);
    Give("wheat", 1), Give("gems", 20);
    // Settles before the tap so that the dialog is there, and after it so that the purchase is
    // done.
    auto buyShortage = [] {
        TestInterface::Settle();
        TapWidget("Dialog/Button");
        TestInterface::Settle();
    };
    TapOn(*a);
    // a is paid with the one seed and b through the dialog; both must get the same shortening.
    Drop("wheat", {a, b});
    buyShortage();
    EntityProducer &bakery = Place("bakery", -8.5, 8.5), &cottage = Place("cottage", -8, -8);
    bakery.StartJob();
    buyShortage();

    // The number is the share of time that remains. A recipe of 100 seconds would take 50 in a
    // field, 80 in the bakery and the full 100 in the cottage, to which neither booster applies.
    for (auto [producer, percent] : {std::pair(a, 50), {b, 50}, {&bakery, 80}, {&cottage, 100}}) {
        const ComponentJobQueueData& queue = *producer->Jobs();
        ASSERT_TRUE(queue.GotJob()) << producer->Name();
        EXPECT_EQ(queue.GetCurrentJob()->Length(), queue.RecipeList.front()->Time * percent / 100) << producer->Name();
    }
}

TEST_F(ProduceWindow, WhatWasPaidForAFieldThatIsGoneOrBusyComesBack) {
    StartWithFields();
    Give("wheat", 1), Give("gems", 10);
    TapOn(*a);
    Drop("wheat", {a, b, c});
    // Both fields change while the dialog is open. The purchase still goes through, but neither
    // can take its seed, so the 2 bought wheat land in the stock and c keeps just its own job.
    b->Destroy();
    c->Jobs()->AddJob(500);
    TapWidget("Dialog/Button");
    TestInterface::Settle();
    TakeErrors();
    EXPECT_EQ(JobsOf(*c), 1);
    EXPECT_EQ(Count("wheat"), 2);
}

TEST_F(ProduceWindow, ClosingDuringADragCancelsItAndAsksForNothing) {
    StartWithFields();
    Give("wheat", 1), Give("gems", 10);
    DragItemPrefab::OnDragEnd.Add<&Listener::OnDragEnd>(listener.Get());
    TapOn(*a);
    Sweep("wheat", {a, b});
    // Closes the window while the tile is still held. The later LetGo must not report a second end
    // or open the payment dialog for b.
    TestInterface::PressBack();
    LetGo();
    EXPECT_EQ(listener->cancellations, 1);
    EXPECT_EQ(TestInterface::OpenWindows(), Names{});
    EXPECT_TRUE(b->IsIdle());
    EXPECT_FALSE(WaitsForPayment(*b));
}

TEST_F(ProduceWindow, ATurnOfTheScreenLeavesTheHeldTileAlone) {
    StartWithFields();
    Give("wheat", 1);
    TapOn(*a);
    Sweep("wheat", {});
    Input::Move(Input::PointerPosition() + Vector2(0, 40));
    Frames(2);
    const auto isHeld = [] {
        return std::ranges::any_of(Window()->RecipeItems().Tiles(), &DragItemPrefab::IsDragging);
    };
    UIFeedBase::OnUpdateInterface.Add<&Listener::OnUpdate>(listener.Get());
    // The turn asks for an update, which has to wait while a tile is held: 0 updates during the
    // drag, then exactly 1 at the release.
    GUIManager::OnDimentionChangeGlobal();
    EXPECT_TRUE(isHeld());
    EXPECT_EQ(listener->updates, 0);
    LetGo();
    EXPECT_EQ(listener->updates, 1);
}

TEST_F(ProduceWindow, AfterAHarvestItMovesToTheNearestRipeFieldInReach) {
    StartWithFields();
    EntityProducer& far = Place("field", -9, 9);
    for (EntityProducer* field : {a, c, &far}) Ripen(*field);
    TapOn(*a);
    EXPECT_GT(WorldTouches::ScreenPoint(far.Position()).x, 0) << "in sight, but not in reach";
    EXPECT_EQ(Tiles(), Names{"basket"});
    // b is not ripe and gives nothing. With a harvested, the window moves on to c, about 5.7 units
    // from a, rather than to the far field at about 12.7.
    Drop("", {a, b});
    ASSERT_TRUE(Window());
    EXPECT_EQ(Window()->Target(), c);
    EXPECT_EQ(Window()->TargetJob(), c->Jobs());

    // Served once, served until the window closes.
    Ripen(*a);
    // a is ripe again but was already served since the window opened, so only c adds its 2: 4
    // wheat in all, not 6.
    Sweep("", {a, c});
    EXPECT_EQ(Count("wheat"), 4);
    // Leaves no ripe field behind, so the window has nowhere to move and closes at the release.
    a->Jobs()->ClearDrop();
    LetGo();
    EXPECT_FALSE(Window());
}

TEST_F(ProduceWindow, AFullStorageIsOfferedLargerOnceInADragAndItsFieldsStayRipe) {
    StartWithFields();
    for (EntityProducer* field : {a, b, c}) Ripen(*field);
    const double room = Items().GetStorage(ItemId("wheat")).Room();
    // Leaves room for 3. The drop of a takes 2 of it, b's 2 no longer fit in the remaining 1, and
    // c must not cause a second offer. That gives room - 3 + 2 = room - 1.
    Give("wheat", room - 3);
    ItemStorage::OnUpgradeRequested.Add<&Listener::OnStorageOffer>(listener.Get());
    TapOn(*a);
    Sweep("", {a, b, c});
    RunFor(0.5);
    EXPECT_EQ(listener->storageOffers, 1);
    EXPECT_EQ(Count("wheat"), room - 1);
    LetGo();

    // Makes space again: room - 1 - 10 = room - 11, and the 2 + 2 wheat of b and c now fit, which
    // proves that both stayed ripe.
    ASSERT_TRUE(Items().RemoveItem(Stack("wheat", 10)));
    GUIManager::CloseAllWindows();
    TestInterface::Settle();
    TapOn(*b);
    Drop("", {b, c});
    EXPECT_EQ(Count("wheat"), room - 11 + 4);
}

TEST_F(ProduceWindow, TargetsShareCategoryAndCollectorAndOutlastTheClosedEvent) {
    // Behaves as a farm but has a collector of its own, so it must not join the plain fields. The
    // cottage differs in category.
    EntityKind("fields/paddy",
               R"({ "behaviour": "EntityFarm", "components": { "JOB": { "CustomCollector": "gems" } } })");
    StartWithFields();
    Place("paddy", 8, 8), Place("cottage", -8, -8);
    GUIManager::OnWindowClosed.Add<&Listener::OnClosed>(listener.Get());
    TapOn(*b);
    UIFeedBase& window = *Window();
    WorldTouches::Drag({5, 0, 3}, {3, 0, 5});
    EXPECT_FALSE(window.IsOpened());
    // The event still saw all targets, the tapped one first, while the window itself has let go of
    // them by now.
    EXPECT_EQ(listener->heard, (UIFeedBase::Entities{b, a, c}));
    EXPECT_TRUE(window.GetTargets().empty());
}

TEST_F(ProduceWindow, AWorkingProducerOnlyAsksForTheProgressWindow) {
    StartWithFields();
    EntityProducer &last = Place("field", 6, -6), &cottage = Place("cottage", -8, -8);
    Place("cottage", -12, -8);
    // b stays idle and must therefore be missing from the list. The others follow the tapped field
    // by distance: c at about 2.8 units, then a at about 8.5.
    for (EntityProducer* field : {a, c, &last}) field->Jobs()->AddJob(500);
    GUIController::CallProgressForFeed.Add<&Listener::OnProgress>(listener.Get());

    TapOn(last);
    EXPECT_FALSE(Window());
    EXPECT_EQ(listener->heard, (UIFeedBase::Entities{&last, c, a}));
    TapOn(cottage);
    // The second cottage stands 4 units away, yet the list holds only the tapped one.
    EXPECT_EQ(listener->heard, UIFeedBase::Entities{&cottage});
}

TEST_F(ProduceWindow, ATapOnTheWorldClosesItOrTurnsItToAnotherField) {
    StartWithFields();
    Ripen(*b);
    TapOn(*a);
    // b is ripe, so turning to it swaps the seed tiles for the basket. Opening for a directly
    // swaps them back, and a tap on bare ground closes the window.
    WorldTouches::Tap(b->Position());
    RunFor(1);
    EXPECT_EQ(Tiles(), Names{"basket"});
    EXPECT_TRUE(Window()->Open(a));
    EXPECT_EQ(Tiles(), Names{"wheat"});
    WorldTouches::Tap({6, 0, 2});
    EXPECT_FALSE(Window());
}

TEST_F(ProduceWindow, APageEndsAtItsFirstLockedRecipe) {
    StartWithFields();
    // A name in brackets is a locked tile. At level 4 the first locked recipe ends the page; at
    // level 7 five open ones fill it, and only then is there a next page.
    const std::pair<int, Names> firstPages[] = {
        {3, {"wheat", "corn", "carrot"}},
        {4, {"wheat", "corn", "carrot", "(sugarcane)"}},
        {7, {"wheat", "corn", "carrot", "sugarcane", "potato"}},
    };
    TapOn(*a);
    for (const auto& [level, tiles] : firstPages) {
        Me().SetLevel(level);
        Window()->UpdateUI();
        EXPECT_EQ(Tiles(), tiles);
        EXPECT_EQ(Shown("Produce/next"), level == 7);
    }

    UIFeedBase::OnUpdateInterface.Add<&Listener::OnUpdate>(listener.Get());
    TapWidget("Produce/next");
    EXPECT_EQ(Tiles(), Names{"(tomato)"});
    EXPECT_EQ(listener->updates, 1);
    const ItemData* wheat = Stack("wheat", 0).Data();
    // Wheat is on the first page while the second is shown, so it is found only with the flag set.
    // Once the window is closed, not even the flag finds it.
    EXPECT_FALSE(UIFeedBase::GetItemObject(wheat, false));
    EXPECT_TRUE(UIFeedBase::GetItemObject(wheat, true));
    Window()->Close();
    EXPECT_FALSE(UIFeedBase::GetItemObject(wheat, true));
}

TEST_F(ProduceWindow, ThePageOfAKindIsRememberedButNeverPastTheLast) {
    StartWithFields();
    Me().SetLevel(5);
    Ripen(*b);
    TapOn(*a);
    // The narrow screen holds 4 tiles a page, which pushes the fifth recipe to a second page. The
    // detour over the ripe b must not lose that page for c.
    Screen::SetSize({900, 1600});
    TestInterface::Settle();
    EXPECT_EQ(Tiles().size(), 4);
    TapWidget("Produce/next");
    Window()->Open(b);
    Window()->Open(c);
    EXPECT_EQ(Tiles(), Names{"(potato)"});
    EXPECT_FALSE(Shown("Produce/components")) << "What is locked isn't free";

    // Five tiles fit again, so the remembered second page no longer exists and the window has to
    // fall back to the first.
    Screen::SetSize({1600, 900});
    TestInterface::Settle();
    EXPECT_EQ(Tiles().size(), 5);
}

TEST_F(ProduceWindow, RecipesAboveThePlayersLevelKeepItClosed) {
    Start();
    // The refusal shows in the return value as well as in the message, so a caller can tell that
    // nothing opened.
    EXPECT_FALSE(EntityGUIManager::OpenEntityInterface(Place("sugar_mill", 0.5, 0.5)));
    EXPECT_FALSE(Window());
    EXPECT_NE(TextOf("FloatingMessage/label").find('5'), std::string::npos);
}

}

// As the windows for tools will: plain tiles, for a thing without a queue.
class TestToolWindow : public UIFeedBase {
    OBJECT(TestToolWindow, UIFeedBase)
public:
    void SetUIInfo(FeedUIResult& info) override {
        info.AddPlainEntry(Item(ItemData::FindAsset("timber"), 1));
        info.AddBonusToRecipes(ItemData::FindAsset("multitool"));
        info.AddBonusToRecipes(VIP::GetBonusInfo<BonusItem>(BoosterType::Fertilizer));
    }
    // Called with whatever the drag meets. An object without an entity adds nothing, and the
    // result then depends on what was collected before.
    bool DragHandle(SceneObject& object, int) override {
        if (EntityBase* entity = EntityAt(object)) AddInCollectedItem(*entity);
        return IsCollected();
    }
};
FIELDS(TestToolWindow)

// It has a refresh of its own, from a list that is not its record's.
class TestOwnRefreshWindow : public UIFeedBase {
    OBJECT(TestOwnRefreshWindow, UIFeedBase)
public:
    void UpdateUI() override {
        // Without this, each refresh would add its tiles to those already there.
        RecipeItems().Clear();
        FeedUIResult all;
        all.SetRecipes(*TargetJob());
        InitReciept(*all.Receipes, FeedUIResult());
        ShowPanel();
        // Closing from within the refresh means that the window can be shut before Open has
        // returned.
        if (closes) Close();
    }
    void AfterInit() override { ++inits; }

    bool closes = false;
    int inits = 0;
};
FIELDS(TestOwnRefreshWindow)

TEST_F(ProduceWindow, ARefreshOfItsOwnKeepsTheRulesOfTheBase) {
    Start(R"({ "name": "Own", "use": "recipes/Sheet",
               "parts": [{ "is": "TestOwnRefreshWindow" }] })");
    Me().SetLevel(20);
    auto& window = *GUIManager::GetWindow<TestOwnRefreshWindow>();
    // Adds the flag to the window's own settings, so the others stay in force.
    window.SetSettings(window.Settings() | WindowSettings::Secondary);
    EntityProducer& field = Place("field");
    window.Open(&field);
    EXPECT_EQ(Tiles(), (Names{"wheat", "corn", "carrot", "sugarcane", "potato"}));
    RunFor(1);  // the camera makes room
    GameCamera::OnScrollBegin();
    EXPECT_FALSE(window.IsOpened());

    TestInterface::Settle();
    window.closes = true;
    window.Open(&field);
    // One call for each Open, including the second, in which the refresh closed the window itself.
    EXPECT_EQ(window.inits, 2);
}

TEST_F(ProduceWindow, ToolsAndRefilledItemsArePlainTiles) {
    Data("settings/VIP.json", R"({
        "Bonuses": [ { "is": "BonusItem", "name": "tools", "Item": "multitool" }, { "is": "BonusItem", "name": "dung", "Item": "fertilizer" } ],
        "Settings": [ { "BoosterType": "Subscribtion", "Bonuses": ["tools"] }, { "BoosterType": "Fertilizer", "Bonuses": ["dung"] } ] })");
    Start(
        R"({ "name": "Tools", "use": "recipes/Sheet", "parts": [{ "is": "TestToolWindow", "UseMultiraycast": true }] })");
    EntityBase& oak = Create("oak", {0.5, 0, 0.5});
    WorldTouches::LookAt(oak.Position());
    // Takes the one multitool from the starting stock, so its tile has to appear without any in
    // store.
    ASSERT_TRUE(Items().RemoveItem(Stack("multitool", 1)));
    ASSERT_TRUE(GUIManager::GetWindow<TestToolWindow>()->Open(&oak));
    TestInterface::Settle();
    EXPECT_EQ(Tiles(), (Names{"timber", "multitool", "(fertilizer)"}));
    EXPECT_TRUE(Shown("Tools/cooldown"));
    EXPECT_EQ(TextOf("Tools/level"), "Club");

    Sweep("timber", {&oak});
    EXPECT_EQ(AllocationsIn([] { Frames(1, 0); }), 0);
    // The oak was collected during the sweep, so the release finishes the work and closes the
    // window.
    LetGo();
    EXPECT_FALSE(Window());
}

TEST_F(ProduceWindow, DataMayHaveItCollectZoomAndChangeItsIcons) {
    Start(R"({ "name": "Tools", "use": "recipes/Sheet", "children": [
                 { "name": "tiles", "recipeRow": { "customIcons": [{ "Entity": "field", "Icon": "gems" }] } },
                 { "name": "arrow", "active": false }],
               "parts": [{ "is": "TestToolWindow", "CollectInTap": true, "AutoZoomIn": true, "AutoZoomLevel": "Far",
                           "activeObjects": ["#arrow"] }] })");
    EntityProducer& field = Place("field");
    Ripen(field);
    const GameCamera& camera = *GameCamera::Instance();
    const float zoom = camera.ZoomTarget();
    // Guards the test: if the camera already stood at the far level, the zoom check below would
    // prove nothing.
    ASSERT_NE(zoom, camera.GetZoomValue(ZoomingCamera::ZoomLevel::Far));

    GUIManager::GetWindow<TestToolWindow>()->Open(&field);
    // The harvest comes from opening alone, without any drag.
    EXPECT_EQ(Count("wheat"), 2);
    EXPECT_EQ(camera.ZoomTarget(), camera.GetZoomValue(ZoomingCamera::ZoomLevel::Far));
    EXPECT_TRUE(Shown("Tools/arrow"));
    EXPECT_EQ(WidgetAt<Image>("Tools/tiles/icon").GetSprite(), Stack("gems", 1).Icon());
    Window()->Close();
    // Closing returns the camera to the zoom noted before opening.
    EXPECT_EQ(camera.ZoomTarget(), zoom);
}
