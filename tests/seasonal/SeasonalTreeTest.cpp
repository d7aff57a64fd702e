/*
 * Follows presents from a decoration hung on a tree, through its job, to the window that opens the
 * box and the gains that fly from it. The fixture sets up decorations, present tables and tree;
 * Start opens the map and adds listeners that write to two file-wide containers, which it empties
 * first because they outlive a test. Hang goes the long way through the job queue and the clock,
 * while Ripen places finished products in the queue and reports them. The tests then check stock,
 * queue, view and windows against each other, also across restarts and a visit to a friend.
 */
#include "camera/GameCamera.h"
#include "camera/bubbles/Bubbles.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "engine/system/Screen.h"
#include "engine/ui/Frame.h"
#include "quests/orders/Tasks.h"
#include "seasonal/tree/ChristmasTreePresent.h"
#include "seasonal/tree/EntityChristmasTree.h"
#include "seasonal/tree/UIChristmasTree.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"
#include "support/TestVideos.h"
#include "tourists/tourists/BubblePresent.h"
#include "ui/windows/GUIManager.h"
#include "windows/lootbox/UILootbox.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::map<std::string, double> shown;
void NoteGain(int id, double count, SceneObject*, DisplayType, bool) { shown[Item(id, 0).Name()] += count; }

std::vector<std::string> told;
void NoteOpened(const ItemList& items, int index) {
    told.push_back(Format("{0} {1} in box {2}", items.at(0).Count(), items.at(0).Name(), index));
}
void NoteStorage(ItemStorage& storage) { told.push_back(storage.StorageName() + " is full"); }
void NoteBank(int currency) { told.push_back("bank of " + Item(currency, 0).Name()); }

// A cone brings 10 plums after a minute, and a star 60 and 3000 coins after two.
class SeasonalTree : public MapObjectTest {
protected:
    SeasonalTree() {
        ItemKind("cone", "unique");
        ItemKind("star", "unique");
        ItemKind("plum");
        Presents(31001, R"({ "plum": 10 })");
        Presents(31002, R"({ "coins": 3000 }, { "plum": 60 })");
        // Cone stands here twice, with 5 and with 60 seconds, to show which entry wins. The places
        // start at 2 and may grow to 5, and the price of a new one depends on i.
        EntityKind("tree", Format(R"({ "behaviour": { "is": "EntityChristmasTree", "Presents": [
                { "PresentType": {0}, "JobLength": 5, "Generator": 31002 },
                { "PresentType": {0}, "JobLength": 60, "Generator": 31001 },
                { "PresentType": {1}, "JobLength": 120, "Generator": 31002 } ] },
            "prefab": "seasonal/Tree",
            "components": { "MAP": { "Size": [3, 4, 3] },
                "JOB": { "queueSlotsBasic": 2, "queueSlotsMax": 5, "SlotPrice": "i * 2" },
                "UPG": { "UpgradeCount": 3, "Upgrades": [
                    { "Items": { "plum": 5 }, "Upgrade": { "is": "UpgradeRecipeIncome", "Multiplier": 2.9 } },
                    { "Upgrade": { "is": "UpgradeRecipeIncome", "Multiplier": 3 } },
                    { "Upgrade": { "is": "UpgradeMultiplyRecipeTime" } } ] } } })",
                                  ItemId("cone"), ItemId("star")));
    }
    // Each opened present uses up an order, so thirty equal ones are written. The longest test
    // ripens ten cones and eight stars, which stays within that.
    static void Presents(int id, std::string_view tasks) {
        std::string orders;
        for (int i = 0; i < 30; ++i) orders += Format(R"({ "ID": {0}, "Tasks": [{1}], "Rewards": [] },)", i, tasks);
        Data(Format("tables/orders/test{0}.json", id), Format(R"({ "id": {0}, "PremadeQuests": [{1}] })", id, orders));
    }
    void Start() {
        shown.clear();
        told.clear();
        StartOnMap(
            R"({ "use": "services/Pricing" }, { "use": "services/Bubbles" }, { "use": "world/EntityWindows" }, )" +
            TestInterface::Alone(R"({ "use": "windows/SeasonalTree" }, { "use": "windows/Lootbox" },
                       { "use": "windows/Dialog" })",
                                 "", R"({ "use": "ui/FloatingMessage" })"));
        Create("tree");
        Items().ItemUpdatedEventEnd.Add<&NoteGain>();
        Tree().OnRewardCollected.Add<&NoteOpened>();
        ItemStorage::OnUpgradeRequested.Add<&NoteStorage>();
        Payment::OnBankWindowRequested.Add<&NoteBank>();
        TestInterface::Settle();
        WorldTouches::LookAt({});
    }

    static EntityChristmasTree& Tree() { return Find<EntityChristmasTree>("tree"); }
    static ComponentJobQueueData& Jobs() { return *Tree().GetData<ComponentJobQueueData>(); }
    static void Hang(std::string_view item) { Tree().UseDecoration(ItemId(item)); }
    // Skips hanging and waiting: no decoration is taken and no job runs. The queue must hold the
    // products before OnRewardReady reports them, and the half second lets the view follow.
    static void Ripen(std::initializer_list<std::string_view> decorations) {
        ItemList products;
        for (std::string_view item : decorations) products.push_back(Stack(item, 1));
        Jobs().SetDrop(products);
        Tree().OnRewardReady();
        RunFor(0.5);
    }
    static int PresentsShown() {
        return int(Tree().ViewGameObject()->GetComponentsBelow<ChristmasTreePresent>(false).size());
    }
    static bool GotBubble() { return !Bubbles::GetBubbles<BubblePresent>(Tree().ViewGameObject(), false).empty(); }
    static void TapTree() {
        WorldTouches::Tap({0, 1, 0});
        RunFor(1);
    }
};

}

TEST_F(SeasonalTree, ADecorationIsPaidForEachPlaceAndBringsItsPresentInTheBackground) {
    Start();
    EXPECT_FALSE(GotBubble());
    Give("cone", 5);
    EXPECT_TRUE(GotBubble());
    // A plum is no decoration and the tree has two places, so of these five calls two take a cone
    // each: 5 - 2 = 3.
    Hang("plum");
    for (int i = 0; i < 4; ++i) Hang("cone");
    EXPECT_EQ(Count("cone"), 3);
    EXPECT_EQ(Jobs().GetJobs().size(), 2u) << "the queue itself would take three";
    EXPECT_EQ(Jobs().Timer(), 60) << "the later entry of a decoration counts";
    RunFor(1);
    EXPECT_FALSE(GotBubble());

    const auto messages = Tree().PushMessage();
    ASSERT_EQ(messages.size(), 1u);
    EXPECT_EQ(std::tuple(messages[0].Key, messages[0].TimeLeft, messages[0].MessageTag),
              std::tuple("ChristmanTree", Jobs().Timer(), "NOTIF_PRESENT"));
    Restart(300);
    RunFor(2);
    EXPECT_THAT(Tree().PushMessage(), IsEmpty());
    EXPECT_EQ(Jobs().DropCount(), 2u);
    EXPECT_EQ(PresentsShown(), 3);
    EXPECT_TRUE(GotBubble());
}

TEST_F(SeasonalTree, WhatFindsNoRoomWaitsWithItsOrder) {
    Start();
    Give("plum", 35);
    EXPECT_FALSE(Tree().CollectRewards(true)) << "none are there";
    // With 35 plums in store the first cone fits and makes 45; the star's 60 do not, so it stays
    // behind with the cone after it.
    Ripen({"cone", "star", "cone"});
    EXPECT_TRUE(Tree().CollectRewards(true));
    EXPECT_THAT(told, ElementsAre("10 plum in box 1")) << "and the storage isn't asked about";
    EXPECT_EQ(Count("plum"), 45);
    EXPECT_EQ(Jobs().DropCount(), 2u);
    // Just the cone's order has been used up. The star's must not linger as active, since the star
    // is still unopened.
    EXPECT_THAT(Tasks::Current()->ActiveQuests(), IsEmpty());
    EXPECT_EQ(Tasks::Current()->CompletePremades().size(), 1u);

    EXPECT_TRUE(Tree().CollectRewards(true));
    EXPECT_EQ(told.back(), "barn is full");
    Items().RemoveItem(Stack("plum", 45));
    // Plum is no present type, so it brings one error and must not hold up the others: from an
    // empty store 60 + 10 = 70.
    Jobs().SetDrop({Stack("plum", 1), Stack("star", 1), Stack("cone", 1)});
    EXPECT_TRUE(Tree().CollectRewards());
    EXPECT_TRUE(TookOneError("Can't find Present Info for item plum"));
    EXPECT_EQ(Count("plum"), 70);
    EXPECT_FALSE(Tree().RewardReady());
}

TEST_F(SeasonalTree, AFriendsPresentsStayHis) {
    Start();
    Ripen({"cone"});
    EXPECT_EQ(PresentsShown(), 3);
    Give("star", 1);
    // The friend gets the player's own saved section, so his tree has a ripe cone as well and the
    // difference comes from who owns it.
    VisitFriend({{"en", SavedSection("en").ToJson()}});
    RunFor(1);
    ASSERT_TRUE(Tree().RewardReady() && Tree().GetPlayer() != &Me());
    EXPECT_EQ(PresentsShown(), 0);
    EXPECT_FALSE(GotBubble());
    TapTree();
    EXPECT_TRUE(Tree().RewardReady());
    EXPECT_EQ(Count("plum"), 0);
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    ReturnHome();
    RunFor(1);
    EXPECT_EQ(PresentsShown(), 3);
}

TEST_F(SeasonalTree, ALevelBringsAPlaceAndIsPaidOnlyTogetherWithIt) {
    Start();
    EXPECT_EQ(Tree().GetCurrentLevel(), 1);
    Give("plum", 5);
    Give("gems", 1);
    auto buy = [] {
        Tree().Upgrade();
        TestInterface::Settle();
        const auto& buttons = WidgetAt("Dialog/buttons").Children();
        TapWidget(**std::ranges::find_if(buttons, &SceneObject::IsActive));
        TestInterface::Settle();
    };
    // One gem is too few for the place, so the bank is asked for and the plums must stay with the
    // player too.
    buy();
    EXPECT_THAT(told, ElementsAre("bank of gems"));
    EXPECT_EQ(std::tuple(Count("plum"), Count("gems"), Tree().GetCurrentLevel()), std::tuple(5, 1, 1));

    // The place costs i * 2 gems: with i = 1 that leaves 6 - 2 = 4, and the next, with i = 2,
    // takes the remaining 4. The places grow from 2 to 4 meanwhile.
    Give("gems", 5);
    buy();
    EXPECT_EQ(std::tuple(Count("plum"), Count("gems"), Tree().GetCurrentLevel()), std::tuple(0, 4, 2));
    Tree().Upgrade(true);
    SaveAndReload();
    EXPECT_EQ(std::tuple(Jobs().GetQueueSlots(), Count("gems"), Tree().GetCurrentLevel()), std::tuple(4, 0, 3));
    Tree().Upgrade(true);
    EXPECT_EQ(Tree().GetCurrentLevel(), 1) << "the last pack has no level";
    EXPECT_FALSE(Tree().IsUpgradePossible());
}

TEST_F(SeasonalTree, TheGainsFlyOnceFromThePresentsWhateverCutsTheShowShort) {
    Start();
    const std::function<void()> interruptions[] = {
        [] {},
        [] { Tree().Upgrade(true); },
        [] { Tree().ViewObjectDestroy(); },
        [] {
            Ripen({"cone"});
            Tree().CollectRewards();
            RunFor(1);
            TestInterface::PressBack();
        },
    };
    for (int number = 0; const auto& interrupt : interruptions)
        for (double seconds : {0.1, 1.5}) {
            SCOPED_TRACE(Format("Interruption {0} after {1}", number++ / 2, seconds));
            if (!Tree().ViewObject()) Tree().ViewObjectCreate();
            // An empty store has room for the 70 plums of a round and makes the count below equal
            // to what this round gave.
            Items().RemoveItem(Stack("plum", Count("plum")));
            shown.clear();
            Ripen({"cone", "star"});
            TapTree();
            EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UILootbox"));
            EXPECT_THAT(shown, IsEmpty());
            TestInterface::PressBack();
            RunFor(seconds);
            interrupt();
            RunFor(5);
            // The count is what was booked and the sum what was shown, so a gain shown twice or
            // not at all parts them.
            EXPECT_EQ(shown["plum"], Count("plum"));
            // The star's 3000 coins make 3000 / 300 = 10, and the extra cone of the last
            // interruption adds none.
            EXPECT_EQ(shown["coins"], 10) << "a flying piece for 300";
            if (Tree().ViewObject()) EXPECT_EQ(PresentsShown(), 0);
            while (GUIManager::IsWindowOpened<UILootbox>()) TestInterface::PressBack();
        }
}

TEST_F(SeasonalTree, ItsWindowHangsWhatIsDraggedAndAVideoEndsTheWait) {
    TestVideos videos(2);
    Start();
    Give("cone", 1);
    Give("star", 1);
    GameCamera::Instance()->Zoom(0.5f, true);
    TapTree();
    ASSERT_THAT(TestInterface::OpenWindows(), ElementsAre("UIChristmasTree"));
    EXPECT_FALSE(FindWidget("SeasonalTree/video"));
    RunFor(2);
    // The window covers the lower part of the screen, and the tree is to stand in the middle of
    // the rest: with the window's top at 300 and a height of 900 that is 600, give or take 20.
    const float free = Frame::Of(WidgetAt("SeasonalTree")).ScreenRect().Max().y;
    EXPECT_NEAR(WorldTouches::ScreenPoint({0, 2, 0}).y, (free + float(Screen::Size().y)) / 2, 20);
    SceneObject* tile = UIFeedBase::GetItemObject(Stack("star", 1).Data(), false);
    Drag(CenterOf(*tile), CenterOf(*tile) + Vector2(0, 200));
    EXPECT_EQ(Count("star"), 0);
    videos.Load();
    RunFor(1);
    TapWidget("SeasonalTree/video");
    EXPECT_EQ(videos.PlayingTag(), "tree");
    // The star would need 120 seconds; the video watched to its end finishes the job, and the
    // window closes by itself.
    videos.End(true);
    RunFor(2);
    EXPECT_TRUE(Tree().RewardReady());
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    EXPECT_NEAR(GameCamera::Instance()->GetZoom(), 0.5f, 0.01f);
}
