/*
 * Drives the achievement manager through a started player and compares the progress, rungs and
 * announcements that result. The fixture writes the achievement list as JSON, starts the player on
 * it and records the numbers raised by OnAchievementReady. Tests then give items, raise the game's
 * global events or load saved profiles, and read the outcome from the achievements by their place
 * in the list. The two tests of the window set progress directly and claim by tapping a button.
 */
#include "economy/production/ComponentJobQueueData.h"
#include "entities/collectables/EntityCollectable.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityProducer.h"
#include "game_steps/achievements/AchievementManager.h"
#include "game_steps/achievements/UIAchievementInterface.h"
#include "online/social/SocialManager.h"
#include "quests/orders/Tasks.h"
#include "quests/steps/Tutorial.h"
#include "support/EntityTest.h"
#include "support/TestInterface.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/windows/GUIManager.h"

using testing::ElementsAre;

class AchievementsTest : public EntityTest {
protected:
    // The list is written before StartPlayer, so that the manager is built from it. The level is
    // set before Hear is added and heard is emptied last, so a test sees just the announcements
    // its own steps cause. Format fills the numbered placeholders and leaves the JSON's other
    // braces alone.
    void Start(std::string_view achievements, int level = 7, std::string_view scene = "") {
        Data("templates/sections/AchievementManager.json",
             Format(R"({ "achievementManager": { "achivements": [ {0} ] } })", achievements));
        StartPlayer(scene);
        Me().SetLevel(level);
        Manager().OnAchievementReady.Add<&AchievementsTest::Hear>();
        heard.clear();
    }

    static AchievementManager& Manager() { return *AchievementManager::Instance(); }
    static Achievement& At(size_t place) { return *Manager().Achivements().at(place); }
    static void Hear(int rung) { heard.push_back(rung); }
    static inline std::vector<int> heard;
};

// Bricks are counted up to 2, 5 and 5.
static constexpr std::string_view threeRungs = R"({ "actionType": "Collect", "itemIds": ["brick"], "levels": [
    { "goal": 2, "reward": { "coins": 10 } }, { "goal": 5, "reward": { "milk": 90 } }, { "goal": 5 } ] },)";

TEST_F(AchievementsTest, EachRungIsClaimedOnceAndOnlyWithRoomForItsReward) {
    ItemKind("brick");
    Start(threeRungs, 6);
    Give("brick", 1);
    Items().RemoveItem(Stack("brick", 1));
    Give("brick", 2);
    EXPECT_EQ(At(0).progress, 3) << "what is spent doesn't count";
    EXPECT_THAT(heard, ElementsAre()) << "nobody hears of it before level 7";
    Me().SetLevel(7);
    EXPECT_THAT(heard, ElementsAre(0));

    // The first claim pays 10 coins and moves on to goal 5; the second finds a progress of 3 and
    // does nothing.
    At(0).GetReward();
    At(0).GetReward();
    EXPECT_EQ(Count("coins"), 10);
    EXPECT_EQ(At(0).level, 1);
    // Progress is now 51, past both remaining goals, but the 50 bricks held leave no space for 90
    // milk.
    Give("brick", 48);
    At(0).GetReward();
    EXPECT_EQ(At(0).level, 1) << "the barn has no room";
    Items().RemoveItem(Stack("brick", 50));
    // The first call pays the milk, the second claims the last rung though it has no reward, and
    // the third finds RewardDone set. The level stays at 2, the last valid index.
    At(0).GetReward();
    At(0).GetReward();
    At(0).GetReward();
    EXPECT_EQ(Count("milk"), 90);
    EXPECT_TRUE(At(0).RewardDone);
    EXPECT_EQ(At(0).level, 2);
    // The 0 comes with level 7, -1 when nothing is left to claim, 1 with the 48 bricks, 2 as soon
    // as the milk is claimed because 51 covers the third goal too, and -1 after the last claim.
    EXPECT_THAT(heard, ElementsAre(0, -1, 1, 2, -1));
}

TEST_F(AchievementsTest, AreKeptByTheirPlaceWhateverTheProfileSays) {
    Start(std::string(threeRungs) + R"({ "levels": [ { "goal": 3 } ] }, { "levels": [ { "goal": 0 } ] })");
    // Keys are the place in the list followed by p, l or r for progress, level and RewardDone.
    // Level 9 of an achievement with one rung must come back from a load and a save unchanged.
    const std::string saved = R"({"0_p":4,"0_l":1,"0_r":false,"1_p":2,"1_l":9,"1_r":false,"2_p":0,"2_l":0,"2_r":true})";
    LoadWith({{"ac", saved}});
    EXPECT_EQ(SavedSection("ac").ToJson(), saved);

    // For a missing rung maxProgress gives -1. CanClaim has to turn that down by itself, since a
    // progress of 2 is above -1.
    EXPECT_EQ(At(1).maxProgress(), -1);
    EXPECT_FALSE(At(1).CanClaim()) << "a rung that isn't there";
    At(1).GetReward();
    EXPECT_EQ(At(1).level, 9);
    LoadWith({{"ac", R"({"0_p":1e300,"0_l":"x","0_r":[],"1_p":-5})"}});
    EXPECT_EQ(At(0).progress, std::numeric_limits<int>::max());
    Give("coins", 5);
    EXPECT_EQ(Manager().GetDoneAchievementLevel(), 0);

    Me().SetLevel(7);
    // The same rung 0 was ready on the farm before. Emptying heard here shows that it is announced
    // again, which would fail if the last announcement were carried over a load.
    heard.clear();
    LoadWith({{"ac", R"({"0_p":2})"}});
    Me().SetLevel(7);
    EXPECT_THAT(heard, ElementsAre(0)) << "each farm is told of its own";
}

TEST_F(AchievementsTest, TheListBeginsWithWhatCanBeClaimed) {
    Start(R"({ "levels": [ { "goal": 10 } ] }, { "levels": [ { "goal": 10 } ] }, { "levels": [ { "goal": 10 } ] },
             { "levels": [ { "goal": 0 } ] },)");
    // Claimable 12 of 10 comes first and the finished one last in spite of its 900. The goal of 0
    // needs a definite place too, because a share of 0/0 would give the sort no consistent order.
    const int progress[] = {5, 900, 12, 0};
    for (size_t i = 0; i < 4; ++i) At(i).progress = progress[i];
    At(1).RewardDone = true;
    std::vector<size_t> order{0, 1, 2, 3};
    std::ranges::sort(order, [](size_t a, size_t b) { return Achievement::compare(At(a), At(b)) < 0; });
    EXPECT_THAT(order, ElementsAre(2, 3, 0, 1));
}

TEST_F(AchievementsTest, EachTypeCountsItsOwnEvents) {
    Data("tables/entities/sheds/_folder.json", "{}");
    EntityKind("sheds/hut", R"({ "components": { "SHOP": { "shopPacks": [ { "Item": { "coins": 40 } } ] } } })");
    EntityKind("sheds/weed", R"({ "behaviour": "EntityCollectable" })");
    EntityKind("sheds/mill", R"({ "behaviour": "EntityProducer", "components": { "JOB": {} } })");
    EntityKind("others/tower", "{}");
    Data("tables/orders/guests/_folder.json", "{}");
    Data("tables/orders/guests/guest.json", R"({ "id": 30001 })");
    Start(R"({ "actionType": "Fulfill", "taskDataNeeded": "guests" },
             { "actionType": "Destroy", "Category": ["sheds"] },
             { "actionType": "Build", "Category": ["sheds"], "entitiesIds": ["hut"] },
             { "actionType": "CollectFrom", "Category": ["sheds"], "itemIds": ["milk"] },
             { "actionType": "BuyEntity", "Category": ["sheds"], "itemIds": ["coins"] },
             { "actionType": "BuyEntity", "Category": ["sheds"] },
             { "actionType": "Friend" }, { "actionType": "ResearhRuin" },)");

    auto order = std::make_shared<QuestInfo>();
    Tasks::OnGlobalQuestComplete(*Tasks::Current(), order);
    order->OwnerID = 30001;
    Tasks::OnGlobalQuestComplete(*Tasks::Current(), order);
    EXPECT_TRUE(EntityCollectable::OnCollect.All(true, Create<EntityCollectable>("weed"), false));
    // Of the three built, the hut alone fits both category and id. The later call with false
    // doesn't count.
    for (std::string_view kind : {"hut", "tower", "mill"}) EntityBuilder::OnGlobalBuilt(Create(kind), true);
    EntityBuilder::OnGlobalBuilt(Find("hut"), false);
    auto& mill = Find<EntityProducer>("mill");
    mill.Jobs()->SetDrop({Stack("milk", 5), Stack("bread", 5)});
    // Index 1 goes first so that the milk is still at index 0 afterwards. Its 5 pieces count as 1,
    // since this type counts collections.
    mill.TryCollect(mill.GetDrop()[1]);
    mill.TryCollect(mill.GetDrop()[0]);
    EntityBuilder& site = *EntityBuilder::CreateStatic(Kind("hut"), {}, false);
    // The confirmed site adds its price of 40 where coins are named, and nothing where no item is.
    EntityBuilder::OnGlobalConfirm(site, true);
    EntityBuilder::OnGlobalConfirm(site, false);
    SocialManager::FriendList friends;
    // Four friends and then three leave the count at 4: it neither falls nor adds up to 7.
    for (int i = 0; i < 4; ++i) friends.emplace_back();
    SocialManager::OnFriendsLoaded(friends);
    friends.pop_back();
    SocialManager::OnFriendsLoaded(friends);

    std::vector<int> counts;
    for (size_t i = 0; i < 8; ++i) counts.push_back(At(i).progress);
    EXPECT_THAT(counts, ElementsAre(1, 1, 1, 1, 40, 0, 4, 0));
}

TEST_F(AchievementsTest, TheWindowClaimsByTouchAndAScriptPointsAtTheButton) {
    const std::string rungs =
        R"("levels": [ { "goal": 2, "reward": { "coins": 10 } }, { "goal": 9 }, { "goal": 20 } ])";
    // Without a social network nobody is asked for friends.
    Start(Format(R"({ "name": "ok", {0} }, { "name": "ok", {0} }, { "name": "ok", {0} },
                    { "name": "ok", "actionType": "Friend", {0} },)",
                 rungs),
          6, TestInterface::With(R"({ "use": "windows/Achievements" })", "", R"({ "use": "ui/FloatingMessage" })"));
    TestInterface::Settle();
    At(0).progress = 1;
    // Two rungs passed and the last one marked done make 3 won of 3 x 3. The friend achievement
    // would raise the total to 12 if it were listed.
    At(1).progress = 30, At(1).level = 2, At(1).RewardDone = true;
    GUIManager::OpenWindow<UIAchievementInterface>();
    EXPECT_THAT(TestInterface::OpenWindows(), testing::IsEmpty()) << "not before level 7";
    Me().SetLevel(7);
    GUIManager::OpenWindow<UIAchievementInterface>();
    TestInterface::Settle();
    EXPECT_EQ(TextOf("Achievements/won/label"), "3/9");
    EXPECT_FALSE(FindWidget("Achievements/claim"));

    auto& script = Build<Tutorial>(R"({ "tutorial": {}, "children": [ { "tutorialActionAchievementSelect": {} },
                                                                      { "tutorialActionPause": {} } ] })");
    script.Begin();
    EXPECT_FALSE(FloatingGUI::GetTarget(&script)) << "nothing can be claimed yet";
    At(2).SubmitProgress(2);
    Manager().Notification();
    GUIManager::GetWindow<UIAchievementInterface>()->ShowAll();
    Frames(30);
    ASSERT_EQ(FloatingGUI::GetTarget(&script), &WidgetAt("Achievements/claim"));
    TapWidget("Achievements/claim");
    Frames(30);
    EXPECT_EQ(Count("coins"), 10);
    EXPECT_EQ(TextOf("Achievements/won/label"), "4/9");
    EXPECT_FALSE(FloatingGUI::GetTarget(&script)) << "its button is gone";
}

TEST_F(AchievementsTest, AClaimSortsTheListAnew) {
    constexpr std::string_view rungs =
        R"("levels": [ { "goal": 2, "reward": { "coins": 10 } }, { "goal": 90 }, { "goal": 99 } ])";
    Start(Format(R"({ "name": "ok", {0} }, { "name": "ok", {0} },)", rungs), 7,
          TestInterface::With(R"({ "use": "windows/Achievements" })"));
    // Both meet the goal of 2, and 3 ranks above 2. After the claim the first one faces a goal of
    // 90, so the second, still claimable, must rise above it.
    At(0).progress = 3;
    At(1).progress = 2;
    auto& window = *GUIManager::GetWindow<UIAchievementInterface>();
    auto height = [&](size_t place) { return window.GetLine(&At(place), false)->GetObject().Position().y; };
    GUIManager::OpenWindow<UIAchievementInterface>();
    TestInterface::Settle();
    ASSERT_GT(height(0), height(1));
    TapWidget("Achievements/claim");
    TestInterface::Settle();
    EXPECT_LT(height(0), height(1));
    EXPECT_EQ(TextOf("Achievements/won/label"), "1/6");
}
