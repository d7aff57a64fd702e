/*
 * Tests which bubbles stand over a building, under the factory rules in force from the start and
 * under the house rules that a test can switch to. Start() defines four items and an oven that
 * makes them, then puts the oven on a map. Bake() finishes jobs there and waits for the bubbles,
 * Shown() reads their icon names, and TapBubble() collects as a player would. The expected names
 * are therefore icons, such as bread, and not items, such as bun.
 */
#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/BoxCollider.h"
#include "engine/ui/Frame.h"
#include "entities/producers/AnimalBubble.h"
#include "entities/producers/EntityProducer.h"
#include "entities/repair/ComponentRepairable.h"
#include "state/items/ItemData.h"
#include "support/MapObjectTest.h"
#include "support/TestVideos.h"
#include "ui_widgets/bubbles/rules/AnimalBubbleCreator.h"
#include "ui_widgets/bubbles/rules/FactoryBubbleCreator.h"
#include "ui_widgets/bubbles/rules/HouseBubbleCreator.h"

namespace {

using Names = std::vector<std::string>;

class BubbleRulesTest : public MapObjectTest {
protected:
    // The queue text is pasted in front of RecipeList, so it must end with a comma unless it is
    // empty. Bun and roll have the same icon, which the test of shared bubbles relies on.
    void Start(std::string_view behaviour = "EntityProducer", std::string_view queue = "") {
        for (auto [name, icon] : {std::pair{"bun", "bread"}, {"roll", "bread"}, {"tart", "cake"}, {"chip", "fries"}})
            ItemKind(name, "goods", Format(R"("icon": "{0}")", icon));
        EntityKind("oven", Format(R"({ "behaviour": { "is": "{0}" }, "prefab": { "use": "world/Standing" },
            "components": { "MAP": { "Size": [1, 1, 1] }, "JOB": { "queueSlotsBasic": 8, "queueSlotsMax": 8, {1}
                "RecipeList": [{ "Item": "bun" }, { "Item": "roll" }, { "Item": "tart" }, { "Item": "chip" }] } } })",
                                  behaviour, queue));
        StartOnMap(R"({ "use": "services/Bubbles" }, { "parts": ["AnimalBubbleCreator"] })");
        Create("oven", {0.5f, 0, 0.5f});
        WorldTouches::LookAt({});
    }
    // Takes the factory rules off the five events before the house rules are set up; otherwise
    // both would answer the same events. Nothing here switches back, so a test that tries both
    // must begin with the factory rules.
    static void UseHouseRules() {
        for (auto* event : {&EntityProducer::OnReady, &EntityProducer::OnIdle, &EntityProducer::OnCollect,
                            &EntityProducer::OnStart, &EntityProducer::OnBonusEnd})
            event->Remove<&FactoryBubbleCreator::ValidateBubbles>();
        HouseBubbleCreator::Init();
    }
    static EntityProducer& Oven() { return Find<EntityProducer>("oven"); }
    static void Finish(std::string_view item, double count = 1) {
        Oven().Jobs()->AddJob(100, ItemId(item), count);
        Oven().Jobs()->DoCurrentJob();
    }
    // The count holds for each job, not for the whole list: two buns with a count of 60 make 120.
    // The wait lets the bubbles come in.
    static void Bake(const Names& items, double count = 1) {
        for (const std::string& item : items) Finish(item, count);
        RunFor(1.2);
    }

    static std::vector<BubbleIcon*> BubblesOf(SceneObject& object) { return object.GetComponentsBelow<BubbleIcon>(); }
    // The default argument is worked out anew at each call, so it finds the oven's present view
    // after a reload too.
    static Names Shown(SceneObject& object = *Oven().ViewGameObject()) {
        Names names;
        for (BubbleIcon* bubble : BubblesOf(object)) names.push_back(bubble->GetSprite()->Name());
        return names;
    }
    static void TapBubble(size_t index) {
        WorldTouches::Tap(
            BubblesOf(*Oven().ViewGameObject()).at(index)->GetObject().FindChild("body/face")->Position());
        RunFor(1.5);
    }
};

TEST_F(BubbleRulesTest, EachKindHasOneBubbleWhichCollectsIt) {
    Start();
    Bake({"bun", "tart", "bun"});
    EXPECT_EQ(Shown(), (Names{"bread", "cake"}));
    SaveAndReload();
    RunFor(1.5);
    ASSERT_EQ(Shown(), (Names{"bread", "cake"}));

    // Taken after the reload, so that it is one of the present bubbles. Comparing with it shows
    // that the cake bubble stays the same object when the bread bubble goes.
    Ref<BubbleIcon> cake = BubblesOf(*Oven().ViewGameObject())[1];
    TapBubble(0);
    EXPECT_EQ(Count("bun"), 2);
    EXPECT_EQ(Count("tart"), 0);
    EXPECT_EQ(BubblesOf(*Oven().ViewGameObject()), std::vector{cake.Get()});
    EXPECT_EQ(AllocationsIn([] { Frames(5); }), 0);
}

TEST_F(BubbleRulesTest, WhatTheStorageRefusesKeepsItsBubble) {
    Start();
    // Two jobs of 60 make 120. The second 60 don't fit beside the first, so they wait in the oven
    // and their bubble stays; once the storage is emptied, a tap brings them in.
    Bake({"bun", "bun"}, 60);
    TapBubble(0);
    EXPECT_EQ(Count("bun"), 60);
    ASSERT_EQ(Shown(), Names{"bread"});

    Items().RemoveItem(ItemId("bun"), 60);
    Bake({"tart"});
    TapBubble(0);
    EXPECT_EQ(Count("bun"), 60);
    EXPECT_EQ(Shown(), Names{"cake"});
}

TEST_F(BubbleRulesTest, KindsWithOneIconShareABubble) {
    Start();
    Bake({"bun", "roll", "roll"});
    EXPECT_EQ(Shown(), Names{"bread"});
    TapBubble(0);
    TapBubble(0);
    EXPECT_EQ(Count("roll"), 2);
    EXPECT_EQ(Shown(), Names{});
}

TEST_F(BubbleRulesTest, StaleBubblesLeaveInTurnAndStandForNothingMeanwhile) {
    Start();
    Bake({"bun", "tart", "chip"});
    Oven().TryCollect();
    // Finish() rather than Bake(), whose wait would miss the moment. Three stale bubbles and the
    // new bun's make four; fries goes first, which leaves stale bread, stale cake and fresh bread.
    // The new bun doesn't take over the stale bread bubble.
    Finish("bun");
    ASSERT_TRUE(RunUntil([] { return Shown().size() < 4; }));
    EXPECT_EQ(Shown(), (Names{"bread", "cake", "bread"}));
    RunFor(1);
    EXPECT_EQ(Shown(), Names{"bread"});
}

TEST_F(BubbleRulesTest, ABonusTakesItsBubbleAlongUnderEitherRules) {
    Start("EntityProducer", R"("UseBonusTime": true, "BonusTime": 20, "Bonus": "tart",)");
    for (bool houseRules : {false, true}) {
        if (houseRules) UseHouseRules();
        Bake({"bun"});
        EXPECT_EQ(Shown().size(), 2) << houseRules;
        // Passing 30 outlasts the BonusTime of 20, so the tart's bubble goes and the bun's stays.
        Pass(30);
        RunFor(1);
        EXPECT_EQ(Shown(), Names{"bread"}) << houseRules;
        Oven().TryCollect();
        RunFor(1);
    }
}

TEST_F(BubbleRulesTest, AStallsTakingsAreNotHiddenByItsSleepyBubble) {
    Start();
    auto& stall = Create<EntityProducer>("farm_stand", {5, 0, 5});
    stall.Jobs()->AddJob(*stall.Jobs()->RecipeList.front());
    stall.Jobs()->DoCurrentJob();
    RunFor(8);
    EXPECT_EQ(Shown(*stall.ViewGameObject()), Names{"coins"});
    SaveAndReload();
    RunFor(8);
    EXPECT_EQ(Shown(*Find("farm_stand").ViewGameObject()), Names{"coins"});
}

TEST_F(BubbleRulesTest, FieldsShowNone) {
    Start("EntityFarm");
    Bake({"bun"});
    // Without this, an oven that had finished nothing would pass too.
    ASSERT_TRUE(Oven().IsReady());
    EXPECT_EQ(Shown(), Names{});
}

TEST_F(BubbleRulesTest, AFriendsProducersShowNone) {
    Start();
    VisitFriend();
    Create("oven");
    Bake({"bun"});
    ASSERT_TRUE(Oven().IsReady());
    EXPECT_EQ(Shown(), Names{});
}

TEST_F(BubbleRulesTest, HouseRulesLetAnIdleBuildingFallAsleep) {
    Start();
    UseHouseRules();
    Bake({"bun", "tart", "bun"});
    EXPECT_EQ(Shown(), (Names{"bread", "cake"}));

    Oven().TryCollect();
    // After 0.8 seconds the old bubbles are gone and the building is not yet asleep; at 0.8 + 0.4
    // = 1.2 it is. Further down, a job that is added but not done keeps it awake.
    RunFor(0.8);
    EXPECT_EQ(Shown(), Names{});
    RunFor(0.4);
    EXPECT_EQ(Shown(), Names{"bubble_zzz"});

    Bake({"bun"});
    Oven().TryCollect();
    Oven().Jobs()->AddJob(100, ItemId("bun"), 1);
    RunFor(2);
    EXPECT_EQ(Shown(), Names{}) << "work began before it fell asleep";
}

TEST_F(BubbleRulesTest, SleepingLettersTakeNoTapBesideThem) {
    Start();
    UseHouseRules();
    Bake({"bun"});
    Oven().TryCollect();
    RunFor(3);
    const SceneObject& bubble = BubblesOf(*Oven().ViewGameObject()).at(0)->GetObject();
    const Frame& letters = Frame::Of(*bubble.FindChild("body/face/icon"));
    // The collider is given in the bubble's space and the letters in their own, so the corners go
    // through world space first. Then the centre minus and plus half the size must lie strictly
    // inside the letters on x and y; depth is left out.
    auto inBubble = [&](Vector2 corner) { return bubble.ToLocal(letters.GetObject().ToWorld(Vector3(corner, 0))); };
    const Vector3 min = inBubble(letters.GetRect().Min()), max = inBubble(letters.GetRect().Max());
    const auto& taps = *bubble.GetComponent<BoxCollider>();
    for (int axis : {0, 1}) {
        EXPECT_GT(taps.center[axis] - taps.size[axis] / 2, min[axis]);
        EXPECT_LT(taps.center[axis] + taps.size[axis] / 2, max[axis]);
    }
}

TEST_F(BubbleRulesTest, EachViewOfAYardGetsOneVisitingBubble) {
    Start();
    EntityBase& coop = Create("chicken_coop", {6, 0, 6});
    auto visitors = [&] { return coop.ViewGameObject()->GetComponentsBelow<AnimalBubble>(); };
    ASSERT_EQ(visitors().size(), 1);
    Ref<AnimalBubble> first = visitors()[0];
    // The view already has its visitor, so a second call must add none. A view built anew does get
    // its own.
    AnimalBubbleCreator::Create(coop);
    EXPECT_EQ(visitors(), std::vector{first.Get()});

    coop.ViewObjectDestroy();
    coop.ViewObjectCreate();
    EXPECT_EQ(visitors().size(), 1);
}

TEST_F(BubbleRulesTest, ANeededItemShowsWhileThePlayerHoldsItAndElseItsVideo) {
    Start();
    TestVideos videos(1);
    Give("tart", 1);
    SceneObject& gate = Build(Format(
        R"({ "itemOrAdsBubble": { "needItem": {0}, "useAds": true, "AdsIcon": "video_offer" } })", ItemId("tart")));
    Frames(2);
    EXPECT_EQ(Shown(gate), Names{"cake"});

    Items().RemoveItem(ItemId("tart"), 1);
    // No time passes between losing the item and getting it back, so the bubble must stay.
    Give("tart", 2);
    RunFor(1);
    EXPECT_EQ(Shown(gate), Names{"cake"});
    Items().RemoveItem(ItemId("tart"), 2);
    RunFor(1);
    EXPECT_EQ(Shown(gate), Names{});

    videos.Load();
    EXPECT_EQ(Shown(gate), Names{"video_offer"});
    Give("tart", 1);
    EXPECT_EQ(Shown(gate), Names{"cake"});
}

TEST_F(BubbleRulesTest, ANeededItemShowsOnlyOnceItsBuildingIsRepaired) {
    EntityKind("kiosk", Format(R"({
        "prefab": { "use": "repair/Repairable", "itemOrAdsBubble": { "needItem": {0}, "_repairableViewController": "#" } },
        "components": { "MAP": { "Size": [1, 1, 1] }, "Repairable": { "isRepairable": true } } })",
                               ItemKind("token", "goods", R"("icon": "cake")")));
    Start();
    Give("token", 1);
    EntityBase& kiosk = Create("kiosk");
    Frames(2);
    EXPECT_EQ(Shown(*kiosk.ViewGameObject()), Names{});
    // The bubble must follow the repair directly, as no frame is run before the next check.
    ComponentRepairable::RepairComplete(kiosk);
    EXPECT_EQ(Shown(*kiosk.ViewGameObject()), Names{"cake"});
}

}
