/*
 * Tests quest objectives inside a running town: how each works out its goal, what counts towards
 * it, what survives a restart and when the quest is dropped. Start writes a quest with one set of
 * objectives between two pauses, sets up the town and raises the level that lets the quest begin.
 * Game events then move the objectives, Lines shows their progress, GiveTurn ends the first pause
 * and IsPassed asks whether the second was reached. After a reload the stage stands at its first
 * pause again, so GiveTurn has to be repeated.
 */
#include "camera/GameCamera.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "economy/upgrades/UpgradeRecipeIncome.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityProducer.h"
#include "game_steps/achievements/AchievementManager.h"
#include "online/social/SocialManager.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestLogic.h"
#include "quests/lines/QuestManager.h"
#include "quests/orders/TaskDatabase.h"
#include "services/bank/VirtualGood.h"
#include "support/TownsfolkTest.h"
#include "tourists/clickers/ClickerObject.h"
#include "world/areas/AreaManager.h"

namespace {

// A town with a mill, of which more can be bought and which makes 30 tin from a plum, and a press, which makes 45.
class Objectives : public TownsfolkTest {
protected:
    Objectives() {
        // The game's own quests are hidden, so that just those written by a test can run. The
        // constructor comes before SetUp, so the tables are in place when the town starts.
        HideData("tables/quests");
        ItemKind("tin", "goods", R"("BasicPrice": 1)");
        ItemKind("pearl");
        Data("tables/entities/works/_folder.json", "{}");
        mill = Factory("mill", 30);
        Factory("press", 45);
    }

    int Factory(std::string_view name, int makes) {
        // Format fills in {0} and leaves the other braces of the JSON alone. The price of 60
        // coins, the nine slots and the ten seconds for a job are what later tests count on.
        return EntityKind(Format("works/{0}", name), Format(R"({ "behaviour": "EntityProducer", "level": 5,
            "prefab": { "use": "world/Standing", "set": { "picture/SpriteRenderer.sprite": "storage_barn" } },
            "components": { "MAP": { "Size": [1, 1, 1] }, "UPG": { "UpgradeCount": 2, "Upgrades": [ {}, {} ] },
                "JOB": { "queueSlotsBasic": 9, "queueSlotsMax": 9, "RecipeList": [
                    { "Item": { "tin": {0} }, "Components": { "plum": 1 }, "Time": 10 } ] },
                "SHOP": { "shopPacks": [ { "Item": { "coins": 60 }, "time": 100 } ] } } })",
                                                            makes));
    }

    // One quest, which begins at level 2. Its objectives stand between two pauses.
    void Start(
        std::string_view objectives, const std::function<void()>& before = [] {}, std::string_view scene = "") {
        Data("tables/quests/task.json",
             Format(R"({ "id": 1, "Level": 2, "Reward": { "pip": 5 }, "stages": [ { "children": [
            { "name": "before", "tutorialActionPause": {} }, {0} { "name": "after", "tutorialActionPause": {} } ] } ] })",
                    objectives));
        Data("templates/sections/QuestManager.json", R"({ "questManager": { "isEnabled": true,
            "QuestGroups": [ { "Key": "side", "quests": ["task"], "UseQuestPending": false } ] } })");
        StartTown(scene);
        // What this builds or gives is there before the quest begins, so goals that depend on the
        // player's buildings take it into account. The level is raised afterwards and never
        // lowered, since some tests set a higher one here.
        before();
        Me().SetLevel(std::max(Me().Level(), 2));
        QuestManager::Current()->SetLinesEnabled(true);
    }
    static QuestData* Quest() { return QuestDatabase::Instance()["task"]; }
    // No test completes the pause named "after", so a quest that counts as complete here can't
    // have been finished in the usual way.
    static bool IsDropped() { return QuestManager::Current()->IsComplete(Quest()); }
    static QuestActions& Stage() {
        auto* running = QuestManager::Current()->GetActive(Quest());
        // A dropped quest thus fails the test with a message. Calls to Lines or At therefore also
        // prove that the quest still runs.
        if (!running) throw std::runtime_error("The quest isn't running");
        return *running->GetStage(0);
    }
    static QuestLogic& At(size_t place) { return *Stage().logic.at(place); }
    // Objectives exist and may count before this. It merely ends the pause in front of them, after
    // which they are played in earnest.
    static void GiveTurn() { Step("before").Complete(); }
    static bool IsPassed() { return Step("after").IsPlaying(); }
    // As "3/5 2/2".
    static std::string Lines() {
        std::string all;
        for (const QuestActions::Objective& line : Stage().GetObjectives())
            all += Format("{0}{1}/{2}", all.empty() ? "" : " ", line.Progress, line.MaxProgress);
        return all;
    }
    static void BeginJob(EntityBase& entity) {
        auto* queue = entity.GetData<ComponentJobQueueData>();
        // The job goes straight into the queue, so tests can begin more of them than they have
        // given plums for.
        queue->AddJob(*queue->RecipeList[0]);
    }
    static void Gather(EntityBase& entity) {
        // Nine full slots of ten seconds each take 90, so 100 are enough for whatever the queue
        // holds. It is then emptied in a single go.
        Pass(100);
        entity.GetData<ComponentJobQueueData>()->ClaimDropAll(
            {.display = DisplayType::Hidden, .method = ProcessMethod::NoCheck});
    }
    static EntityBuilder& Site(std::string_view kind, Vector3 place) {
        // A fresh site is already set down. Tests that follow a purchase take that back with
        // SetIsSet(false) and then start the building timer.
        EntityBuilder& site = *EntityBuilder::CreateStatic(Kind(kind), place, true);
        Frames(2);
        return site;
    }

    int mill = 0;

private:
    static TutorialStage& Step(std::string_view name) {
        return *Stage().GetObject().FindChild(name)->GetComponent<TutorialStage>();
    }
};

TEST_F(Objectives, EveryKindsRecordIsReadAndWrittenBackEqual) {
    // The record for questLogicDoJob names the mill although its list holds just the press. What
    // was chosen earlier must be kept, not chosen anew.
    const std::string kindId = ToText(mill), item = Format(R"({"n":{0},"c":3.0})", ItemKind("shell"));
    const std::pair<std::string_view, std::string> kinds[] = {
        {R"("questLogicBuild": { "Data": "mill", "Count": -2 })", R"({"c":5})"},
        {R"("questLogicBuyArea": { "Kind": "Auto" })", R"({"i":9})"},
        {R"("questLogicExtendStorage": { "Level": 1 })", R"({"d":true})"},
        {R"("questLogicCollectMoney": { "ItemType": "tin", "Objectives": [{}] })",
         R"({"obj":{"l":1,"p":30.0,"m":200.0,"c":4}})"},
        {R"("questLogicDoJob": { "EntityList": ["press"], "Objectives": [{}] })",
         R"({"obj":{"l":1,"c":4,"p":2,"e":)" + kindId + "}}"},
        {R"("questLogicGetDrop": { "Objectives": [{}] })", R"({"obj":{"l":1,"i":)" + item + "}}"},
        {R"("questLogicUseRecipe": { "Item": "tin", "Count": 3 })", R"({"p":1})"},
        {R"("questLogicCompleteTasks": { "Target": "wishes" })", R"({"p":1})"},
        {R"("questLogicCompleteTasksAlt": { "Target": "wishes" })", R"({"skp":true,"p":0})"},
        {R"("questLogicQuestsComplete": {})", R"({"p":4})"},
        {R"("questFeedMobsQueue": { "MobQueue": ["ann", "ann"] })", R"({"p":1})"},
        {R"("questLogicDoAchievement": {})", "{}"},
        {R"("questLogicAchievementCollect": {})", R"({"d":true})"},
        {R"("questLogicFBConnect": {})", R"({"skp":true})"},
        {R"("questLogicGainFriends": {})", "{}"},
        {R"("questLogicGetFriendReward": {})", "{}"},
        {R"("questLogicGetRandomDrop": { "ItemToGet": "pearl" })", "{}"},
        {R"("questLogicDoUpgrade": {})", R"({"c":true})"},
    };
    std::string steps, records, garbage;
    for (const auto& [step, record] : kinds) {
        steps += Format("{ {0} },", step);
        records += (records.empty() ? "" : ",") + record;
        garbage +=
            Format(R"({0}{"c":-1e300,"i":"x","p":1e300,"d":7,"obj":{1}})", garbage.empty() ? "" : ",",
                   garbage.size() % 2 ? R"({"l":"x","c":1e300,"p":[],"m":-1e300,"e":1e9,"i":{"n":-5,"c":"x"}})" : "3");
    }
    Start(steps);
    auto load = [&](std::string_view states) {
        LoadWith({{"qm", Format(R"({"side":{"c":[],"s":[{"_i":1,"s":0,"da":[{"d":[{0}],"h":{1},"l":1}]}]}})", states,
                                100 * std::size(kinds))}});
        AwaitEntities();
    };
    load(records);
    JsonArray saved =
        SavedSection("qm").GetObject("side").GetArray("s")[0].AsObject().GetArray("da")[0].AsObject().GetArray("d");
    // The count is asserted first, because the loop would otherwise read past the end of a shorter
    // list. The comparison is by text, so the order of keys and the form of numbers matter too.
    ASSERT_EQ(saved.Count(), std::size(kinds));
    for (size_t i = 0; i < std::size(kinds); ++i)
        EXPECT_EQ(saved[i].AsObject().ToJson(), kinds[i].second) << kinds[i].first;

    load(garbage);
    // Stage() throws when the quest isn't running, so this also shows that bad records didn't drop
    // it.
    EXPECT_EQ(Stage().GetObjectives().size(), std::size(kinds));
    EXPECT_TRUE(SavedSection("qm"));
}

TEST_F(Objectives, SitesCountOnlyWhereAskedForAndARelativeCountIsAppliedOnce) {
    Start(R"({ "questLogicBuild": { "Data": "mill", "Count": -2 } },
             { "questLogicBuild": { "SelectionType": "ByCategory", "Category": "works", "Count": 3, "IncludeIncomplete": true } },
             { "questLogicBuild": { "Data": "press", "AutomaticSpeedUp": true } },)");
    EXPECT_EQ(Lines(), "0/2 0/3 0/1");
    Give("coins", 59);
    // A mill costs 60 coins, so 59 aren't enough and the next one makes it affordable.
    EXPECT_FALSE(At(0).IsProgressReady());
    Give("coins", 1);
    EXPECT_TRUE(At(0).IsProgressReady());
    EXPECT_FALSE(At(1).IsProgressReady()) << "a category has no price";

    EntityBuilder& site = Site("mill", {4, 0, 4});
    site.SetIsSet(false);
    EXPECT_EQ(Lines(), "0/2 0/3 0/1") << "nobody owns what the finger carries";
    site.BuildTimerStart(100, true, true);
    EXPECT_EQ(Lines(), "0/2 1/3 0/1");
    site.Build();
    // The site has turned into a building. The first objective counts it now, and the second,
    // which had counted the site, must not count it twice.
    EXPECT_EQ(Lines(), "1/2 1/3 0/1");
    Restart();
    // The goal of two more was fixed at the start. Worked out again with one mill standing it
    // would have become three.
    EXPECT_EQ(Lines(), "1/2 1/3 0/1");

    // For a moment the last site stands beside its building.
    EntityBuilder& second = Site("mill", {7, 0, 7});
    second.SetIsSet(false);
    second.BuildTimerStart(100, true, true);
    second.Build();
    // Two mills stand, so the category is at 2 of 3. Counting the site together with its building
    // would have completed it too early.
    EXPECT_FALSE(At(1).IsComplete());
    EXPECT_TRUE(At(0).IsComplete());
    EntityBuilder& fast = Site("press", {-4, 0, 4});
    fast.SetIsSet(false);
    fast.BuildTimerStart(100, true, true);
    // The speed-up is for the building work, so a press that is still a site has no job in its
    // queue.
    EXPECT_FALSE(fast.GetData<ComponentJobQueueData>()->GotJob());
    EXPECT_TRUE(At(1).IsComplete());
    fast.Build();
    GiveTurn();
    EXPECT_TRUE(IsPassed()) << Lines();
}

TEST_F(Objectives, WorkCountsFromTheQuestsBeginningAndNeverAtAFriends) {
    constexpr std::string_view atWorks =
        R"("QuestKind": "ByCategory", "Category": "works", "Objectives": [ { "MinAdd": 2, "MaxAdd": 2 } ])";
    // The goal is 1 mill times 1.5 plus 1, which is 2.5 and is rounded up to 3. The tier for level
    // 9 is passed over at level 2.
    Start(
        Format(
            R"({ "questLogicDoJob": { "EntityList": ["press", "mill"], "Job": "BeginJob", "RewardPerAction": { "pip": 0.5 },
                 "Objectives": [ { "Koef": 1.5, "MinAdd": 1, "MaxAdd": 1 }, { "Level": 9, "MinAdd": 50 } ] } },
             { "questLogicDoJob": { {0} } }, { "questLogicDoJob": { {0}, "RequireBonusActive": true } },
             { "questLogicUseRecipe": { "Item": "tin", "Count": 2 } },)",
            atWorks),
        [] { Create("mill"); });
    EXPECT_EQ(At(0).ObjectiveText(), "Start work: #!#mill#!#") << "the press is beyond his level, and he has none";
    EXPECT_EQ(Lines(), "0/3 0/2 0/2 0/2") << "one mill and a half, and one more";
    // Three times 0.5 is 1.5, so the reward is rounded up as well.
    EXPECT_EQ(At(0).GetBonusReward().at(0).Count(), 2) << "half a pip for each of three jobs";
    EXPECT_FALSE(At(3).IsProgressReady());
    Give("plum", 1);
    // The recipe is asked for twice, but goods for one job are enough to be ready.
    EXPECT_TRUE(At(3).IsProgressReady());

    VisitFriend();
    EntityBase& foreign = Create("mill");
    BeginJob(foreign);
    Gather(foreign);
    ReturnHome();
    AwaitEntities();
    EXPECT_EQ(Lines(), "0/3 0/2 0/2 0/2");

    BeginJob(Find("mill"));
    BeginJob(Find("mill"));
    Gather(Find("mill"));
    // The first objective counts the two jobs begun, the second the one emptying, and the last
    // each recipe used. The third stays at 0 because no bonus was active.
    EXPECT_EQ(Lines(), "2/3 1/2 0/2 2/2") << "emptying it counts once, whatever lay there";
    Restart();
    EXPECT_EQ(Lines(), "2/3 1/2 0/2 2/2");
    Find("mill").GetData<ComponentJobQueueData>()->SetBonusActive(true);
    // Each round is gathered separately, so both objectives that count emptyings move twice. The
    // one that needs the bonus thus goes from 0 to 2.
    for (int i = 0; i < 2; ++i) {
        BeginJob(Find("mill"));
        Gather(Find("mill"));
    }
    GiveTurn();
    EXPECT_TRUE(IsPassed()) << Lines();
}

TEST_F(Objectives, WithoutATierForHisLevelItWaitsForTheNext) {
    Start(R"({ "questLogicCollectMoney": { "ItemType": "tin", "Objectives": [ { "Level": 3 } ] } },)",
          [] { Create("mill"); });
    GiveTurn();
    // The single tier begins at level 3 and the player is at 2, so a stand-by goal of 500 is shown
    // and the quest is neither passed nor dropped. On reaching level 3 the tier sets the goal to
    // 100.
    EXPECT_EQ(Lines(), "0/500");
    Me().SetLevel(3);
    EXPECT_EQ(Lines(), "0/100");
}

TEST_F(Objectives, ItemsThatNobodyAskedForCostTheListenersNothing) {
    Start(R"({ "questLogicBuild": { "Data": "mill" } }, { "questLogicBuild": { "SelectionType": "ByCategory" } },
             { "questLogicUseRecipe": { "Item": "tin" } }, { "questLogicCompleteTasks": { "Target": "wishes" } },
             { "questLogicQuestsComplete": { "generator": "wishes" } }, { "questLogicGetRandomDrop": { "ItemToGet": "pearl" } },)");
    Ann();
    Frames(2);
    // The id is looked up beforehand, so that the measured part holds nothing but the two
    // notifications. None of the objectives above asks for pips.
    const int pip = ItemId("pip");
    EXPECT_EQ(AllocationsIn([&] {
                  PlayerItems::OnGlobalItemsUpdate(pip, 1, nullptr);
                  Items().ItemsUpdatedEvent(pip, 1);
              }),
              0u);
}

TEST_F(Objectives, ASumOfMoneyFollowsFromTheProducersAndCountsFromItsTurnOn) {
    Start(
        R"({ "questLogicCollectMoney": { "ItemType": "tin", "RewardPerClick": { "pip": 1 }, "Objectives": [ { "Koef": 2 } ] } },)",
        [] { Create("mill"), Create("press"); });
    Give("tin", 50);
    // The mill makes 30 and the press 45, together 75, and a Koef of 2 makes that 150, which is
    // brought up to 200. The 50 tin given before its turn don't count.
    EXPECT_EQ(Lines(), "0/200");
    EXPECT_EQ(At(0).GetCost(), 4);
    // One pip for each of four clicks, the number that GetCost gives.
    EXPECT_EQ(At(0).GetBonusReward().at(0).Count(), 4);
    GiveTurn();
    Give("tin", 150);
    // Spending isn't taken off again: the objective adds up what comes in, so it stays at 150.
    Items().RemoveItem(Stack("tin", 100));
    Create("mill");
    EXPECT_EQ(Lines(), "150/200");
    SaveAndReload();
    EXPECT_EQ(Lines(), "150/200") << "the new mill changes nothing";
    // Loading has put the stage back at its first pause. Without this the last 50 tin would come
    // before the objective's turn and be lost to it.
    GiveTurn();
    Give("tin", 50);
    EXPECT_TRUE(IsPassed());
}

TEST_F(Objectives, AFinishedStorageSurvivesARestartAndOneThatWasReachedTooSoonDropsTheQuest) {
    Start(R"({ "questLogicExtendStorage": { "StorageTag": "barn", "Level": 2 } }, { "questLogicExtendStorage": {} },)");
    Give("coins", 1000);
    GiveTurn();
    // The second objective names no storage, so the silo completes it, while the barn has to be
    // enlarged twice for the first.
    Items().GetStorage("silo").TryUpgrade();
    Items().GetStorage("barn").TryUpgrade();
    EXPECT_EQ(Lines(), "1/2 1/1");
    Items().GetStorage("barn").TryUpgrade();
    EXPECT_TRUE(IsPassed());
    Restart();
    // The barn is at its goal before the turn comes, which would drop an unfinished objective.
    // This one was saved as done, so it passes.
    GiveTurn();
    EXPECT_TRUE(IsPassed());
}

TEST_F(Objectives, AStorageThatWasEnlargedBeforeItsTurnDropsTheQuest) {
    Start(R"({ "questLogicExtendStorage": { "StorageTag": "barn", "Level": 1 } },)");
    Give("coins", 1000);
    Items().GetStorage("barn").TryUpgrade();
    // The barn reached level 1 during the first pause, so nothing is left to do when the turn
    // comes. The quest goes without its 5 pips.
    GiveTurn();
    EXPECT_TRUE(IsDropped());
    EXPECT_EQ(Count("pip"), 0);
}

// The booster's level, as a profile keeps it.
constexpr std::string_view endlessBarn = R"({"bstr":{"l":[0,0,0,0,1],"s":["endless"]}})";

TEST_F(Objectives, AStorageWithoutEndHoldsNoQuest) {
    Data("settings/VIP.json",
         R"({ "Bonuses": [ { "is": "BonusUnlimitedStorage", "name": "endless", "StorageTag": "barn" } ],
        "Settings": [ { "BoosterType": "UnlimitedStorage", "containedInBundles": ["endless"], "Bonuses": ["endless"],
                        "cappedLevel": true } ] })");
    Start(R"({ "questLogicExtendStorage": { "StorageTag": "barn", "Level": 3 } },)");
    GiveTurn();
    VirtualGood good;
    good.Tag = "endless";
    // The purchase comes during the objective's turn, so an endless barn fulfils it at once, shown
    // as 3/3 although no level was bought.
    VirtualGood::OnGlobalPurchased(good);
    EXPECT_TRUE(IsPassed());
    EXPECT_EQ(Lines(), "3/3");
    Restart();
    GiveTurn();
    EXPECT_TRUE(IsPassed());

    // Who bought it before that counted has a quest that he can't fulfil.
    constexpr std::string_view stuck = R"({"side":{"s":[{"_i":1,"s":0,"da":[{"d":[{}],"h":100}]}]}})";
    // The saved objective is an empty record, so it is not done, while the booster already makes
    // the barn endless. There is nothing to enlarge any more, and the turn drops the quest.
    LoadWith({{"qm", std::string(stuck)}, {"cdt", std::string(endlessBarn)}});
    GiveTurn();
    EXPECT_TRUE(IsDropped());
    LoadWith({{"cdt", std::string(endlessBarn)}});
    EXPECT_TRUE(IsDropped()) << "nor does it begin anew";
}

TEST_F(Objectives, WhoOwnsAllThatTheShopSellsIsNotAskedToBuildMore) {
    Data("tables/entities/works/tower.json", R"({ "id": 7001, "level": 1,
        "prefab": { "use": "world/Standing", "set": { "picture/SpriteRenderer.sprite": "storage_barn" } },
        "components": { "MAP": { "Size": [1, 1, 1] }, "SHOP": { "shopPacks": [ { "maxSelfCount": 2 } ] } } })");
    // The shop sells two towers at most and both stand already, so one more can't be had. The
    // quest is dropped at the start, without waiting for a turn.
    Start(R"({ "questLogicBuild": { "Data": "tower", "Count": -1 } },)", [] {
        Create("tower"), Create("tower", {4, 0, 4});
    });
    EXPECT_TRUE(IsDropped());
}

TEST_F(Objectives, WhatIsHandedInStaysThePlayersUntilTheStageEnds) {
    Start(
        R"({ "questLogicGetDrop": { "PossibleItems": [ { "Item": "pearl" } ], "DropRate": 0.1, "RewardPerItem": { "pip": 2 }, "Objectives": [{}] } },
             { "questLogicGetRandomDrop": { "ItemToGet": { "tin": 2 }, "DropChance": 1 } },)",
        [] { Create("mill"); });
    EXPECT_EQ(Lines(), "0/3 0/2");
    // Two pips for each of the three pearls asked for.
    EXPECT_EQ(At(0).GetBonusReward().at(0).Count(), 6);
    GiveTurn();
    // One pearl more than needed is given, to show later that just the three asked for are taken.
    Give("pearl", 4);
    SaveAndReload();
    EXPECT_EQ(Count("pearl"), 4);
    GiveTurn();
    EXPECT_FALSE(IsPassed());
    auto& producer = Find<EntityProducer>("mill");
    // The chance is 1, so three collections would bring more than the two tin asked for if the
    // objective didn't stop at its goal.
    for (int i = 0; i < 3; ++i) EntityProducer::OnCollect(producer);
    EXPECT_EQ(Count("tin"), 2) << "no more than he is to find";
    EXPECT_TRUE(IsPassed());
    // The end of the stage is what takes the pearls: 4 less 3 leaves 1.
    Stage().Stop();
    EXPECT_EQ(Count("pearl"), 1);
}

TEST_F(Objectives, WhatWasHandedInStaysDoneInTheStagesAfterIt) {
    // The text closes the first stage and opens another, so the pause named "after" lands in the
    // second one. Handing in the pearls thus really ends the first stage.
    Start(R"({ "questLogicGetDrop": { "PossibleItems": [ { "Item": "pearl" } ], "Objectives": [{}] } } ] },
             { "children": [ { "questLogicFBConnect": {} },)");
    GiveTurn();
    Give("pearl", 3);
    EXPECT_EQ(Count("pearl"), 0);
    // Lines asks the first stage, which is over. Its progress must not be measured by the pearls
    // in hand, as those have been taken.
    EXPECT_EQ(Lines(), "3/3") << "or the reward could never be claimed";
    Restart();
    EXPECT_EQ(Lines(), "3/3");
}

TEST_F(Objectives, AQuestThatIsPaidAsksForNothingMore) {
    Start(R"({ "questLogicGetDrop": { "PossibleItems": [ { "Item": "pearl" } ], "Objectives": [{}] } },
             { "questLogicGetRandomDrop": { "ItemToGet": { "tin": 2 } } },)");
    QuestManager::Current()->GetActive(Quest())->IsComplete = true;  // and he has spent the goods, and left
    Restart();
    // No pearls or tin were ever given, so the objectives would hold the stage here if they still
    // asked for anything.
    GiveTurn();
    EXPECT_TRUE(IsPassed());
}

TEST_F(Objectives, ASavedKindThatIsGoneDropsTheQuestUnlessItIsDone) {
    Start(R"({ "questLogicDoJob": { "EntityList": ["mill"], "Objectives": [{}] } },)", [] { Create("mill"); });
    for (int progress : {4, 2}) {
        // No kind has the id 99999. With 4 of 4 done it isn't needed any more and the quest stays,
        // but with 2 of 4 nothing could add the rest, so the quest is dropped.
        LoadWith({{"qm",
                   Format(R"({"side":{"s":[{"_i":1,"s":0,"da":[{"d":[{"obj":{"c":4,"p":{0},"e":99999}}],"h":100}]}]}})",
                          progress)}});
        GiveTurn();
        EXPECT_EQ(IsDropped(), progress < 4);
    }
}

TEST_F(Objectives, OrdersCountByTheirKindAndAreReadyWithTheirGoods) {
    Start(R"({ "questLogicCompleteTasks": { "Target": "wishes", "Count": 2, "IgnoreTimeouts": true } },
             { "questLogicQuestsComplete": { "generator": "citizens", "Count": 1 } },)");
    EntityCitizen& ann = IdleAnn();
    ann.GiveQuest(nullptr);
    EXPECT_FALSE(At(0).IsProgressReady());
    Give("plum", 2);
    EXPECT_TRUE(At(0).IsProgressReady());
    ann.TryRejectQuest();
    // A rejected order counts for neither objective, even with IgnoreTimeouts.
    EXPECT_EQ(Lines(), "0/2 0/1");
    ann.GiveQuest(nullptr);
    ann.TryCompleteQuest();
    // Ann's orders come from "wishes", so the objective for "citizens" doesn't move.
    EXPECT_EQ(Lines(), "1/2 0/1");
    EXPECT_TRUE(ann.Quest()) << "she wants something new at once";
    // This is the second of two, so the first objective is full and no further order follows at
    // once, unlike after the first.
    ann.TryCompleteQuest();
    EXPECT_FALSE(ann.Quest());
    GiveTurn();
    EXPECT_FALSE(IsPassed());
    Book().AddQuest(TaskDatabase::Instance()["citizens"]);
    // The order just added is the last in the book. Being from "citizens", it completes the
    // objective that was still open.
    Book().QuestComplete(Book().ActiveQuests().back());
    EXPECT_TRUE(IsPassed());
}

TEST_F(Objectives, TheWayLeadsToTheFirstWhoGivesSuchOrdersAndIsSeen) {
    Citizen("bob");
    Start(R"({ "questLogicCompleteTasks": { "Target": "wishes" } },
             { "questLogicQuestsComplete": { "generator": "wishes" } },)");
    EntityCitizen& ann = IdleAnn();
    EntityCitizen& bob = Create<EntityCitizen>("bob", {4, 0, 4});
    auto shown = [](size_t objective) {
        // The targets of the showing before are cleared first, or they could be mistaken for the
        // new ones.
        GameCamera::Instance()->ShowInstant({});
        At(objective).Show();
        return GameCamera::Instance()->CurrentShowTargets();
    };
    bob.GiveQuest(nullptr);
    // Ann comes first although it is bob who has an order at the moment. When her view is
    // destroyed she can't be shown, and both objectives lead to bob instead.
    for (EntityCitizen* citizen : {&ann, &bob}) {
        for (size_t i : {0, 1}) EXPECT_THAT(shown(i), testing::ElementsAre(citizen->ViewGameObject()));
        citizen->ViewObjectDestroy();
    }
}

TEST_F(Objectives, TheWayLeadsToTheNearestBuildingWhateverItDoes) {
    Start(R"({ "questLogicUseRecipe": { "Item": "tin" } },
             { "questLogicDoJob": { "EntityList": ["mill"], "Objectives": [{}] } },
             { "questLogicDoUpgrade": { "EntityType": "mill" } },
             { "questLogicBuild": { "Data": "mill", "Count": 5 } },)",
          [] {
              Create("mill", {8, 0, 8});
          });
    // At this point just one mill stands, so the search by kind can't find another. Those built
    // below would make it ambiguous.
    EntityBase& busy = Find("mill");
    // Ten jobs for nine slots fill the queue to the brim, and the mill must still be shown.
    for (int i = 0; i < 10; ++i) BeginJob(busy);
    Create("mill", {-8, 0, 8}).GetData<ComponentJobQueueData>()->SetDrop({Stack("tin", 1)});
    const EntityBase& begun = Site("mill", {-8, 0, -8});
    Site("mill", {8, 0, -8}).SetIsComplete(true);
    const std::pair<size_t, const EntityBase*> ways[] = {{0, &busy}, {1, &busy}, {2, &busy}, {3, &begun}};
    for (auto [objective, building] : ways) {
        // The camera starts at the expected building, which makes it the nearest. The other mills
        // stand in the other corners: one with goods to collect, one site begun and one site
        // finished. The objective to build leads to the site that isn't finished.
        GameCamera::Instance()->ShowInstant(building->Position());
        At(objective).Show();
        EXPECT_THAT(GameCamera::Instance()->CurrentShowTargets(), testing::ElementsAre(building->ViewGameObject()))
            << objective;
    }
}

TEST_F(Objectives, CustomersComeOneAfterAnother) {
    Citizen("bob");
    Start(R"({ "questFeedMobsQueue": { "MobQueue": ["bob", "ann", "bob"], "Position": [3, 0, 3] } },)");
    EntityCitizen& villager = Ann();
    // Both kinds fit in one number, bobs as tens and anns as ones, so 10 is one bob and 2 is two
    // anns.
    auto customers = [] { return Entities().CountOf(&Kind("bob")) * 10 + Entities().CountOf(&Kind("ann")); };
    villager.TryCompleteQuest();
    // Ann's order fills the first place in the queue, though bob stands there. The next customer
    // is the second in the queue, another ann, which makes two.
    EXPECT_EQ(Lines(), "1/3");
    EXPECT_EQ(customers(), 2) << "an order before its turn counts, and calls the next one";
    GiveTurn();
    EXPECT_EQ(customers(), 2) << "who is there already";
    Restart();
    GiveTurn();
    // One of three was saved as done, so the queue resumes with its second customer, and bob isn't
    // called for the first place.
    EXPECT_EQ(customers(), 1);
    auto& second = Find<EntityCitizen>("ann");
    EXPECT_TRUE(second.Quest());
    second.TryCompleteQuest();
    // The served customer needs some frames to go and the next to arrive, after which ann is gone
    // and the last bob is there.
    Frames(2);
    EXPECT_EQ(customers(), 10);
    Find<EntityCitizen>("bob").TryCompleteQuest();
    Frames(2);
    EXPECT_EQ(customers(), 0);
    EXPECT_TRUE(IsPassed());
}

TEST_F(Objectives, TheCheapestLandBelowHisLevelIsAskedForAndAFriendsDoesNotCount) {
    Start(R"({ "questLogicBuyArea": { "Kind": "Auto", "RewardPerCoin": { "pip": 0.01 } } },)", [] { Me().SetLevel(5); },
          R"({ "use": "village/Areas" },)");
    EXPECT_EQ(At(0).ObjectiveText(), Language::Get("QuestBuyArea", Language::Get("plot8")));
    EXPECT_EQ(At(0).GetBonusReward().at(0).Count(), 1);
    VisitFriend();
    // The number is the same as that of the plot asked for, but during a visit it is the friend's
    // land.
    AreaManager::GetArea(8)->SetUnlocked(true);
    EXPECT_EQ(Lines(), "0/1");
    ReturnHome();
    GiveTurn();
    EXPECT_FALSE(IsPassed());
    AreaManager::GetArea(9)->SetUnlocked(true);
    EXPECT_FALSE(IsPassed());
    AreaManager::GetArea(8)->SetUnlocked(true);
    EXPECT_TRUE(IsPassed());
    Restart();
    // The plot chosen at the start is kept. If "Auto" chose again now that it is owned, another
    // plot would be asked for.
    EXPECT_EQ(Lines(), "1/1");
}

constexpr std::string_view twoPearls = R"({ "achievementManager": { "achivements": [
    { "actionType": "Collect", "itemIds": ["pearl"], "levels": [
        { "goal": 2, "reward": { "coins": 10 } }, { "goal": 99 } ] } ] } })";

TEST_F(Objectives, ATakenRewardKeepsTheQuestThoughNoneIsLeft) {
    Data("templates/sections/AchievementManager.json", std::string(twoPearls));
    Start(
        R"({ "questLogicAchievementCollect": { "AbandonIfNoRewardsActive": true } }, { "questLogicDoAchievement": {} },)",
        [] { Me().SetLevel(7), Give("pearl", 2); });
    AchievementManager::Current()->Achivements()[0]->GetReward();
    EXPECT_EQ(Lines(), "1/1 1/1");
    Restart();
    // After the restart no reward is active, which would drop an unfinished objective. The one
    // already fulfilled must not look for rewards again.
    GiveTurn();
    EXPECT_TRUE(IsPassed());
    EXPECT_EQ(Lines(), "1/1 1/1");
}

TEST_F(Objectives, AchievementsLoginsAndUpgradesAreDoneOnce) {
    Data("templates/sections/AchievementManager.json", std::string(twoPearls));
    Start(R"({ "questLogicDoAchievement": {} }, { "questLogicAchievementCollect": {} },
             { "questLogicDoUpgrade": { "EntityType": "mill", "UpgradeIndex": 1 } }, { "questLogicFBConnect": {} },)",
          [] { Me().SetLevel(7), Create("mill"); });
    EXPECT_EQ(Lines(), "0/1 0/1 0/1 0/1");
    int marks = 0;
    // The listener is a template argument and so can't capture anything. It reaches the counter
    // through this static pointer.
    static int* told = &marks;
    QuestLogic::OnGlobalProgressUpdate.Add<[] { ++*told; }>();
    Give("pearl", 2);
    EXPECT_EQ(Lines(), "1/1 0/1 0/1 0/1");
    AchievementManager::Current()->Achivements()[0]->GetReward();
    auto& upgrades = *Find("mill").GetData<ComponentUpgradesData>();
    // UpgradeIndex asks for the upgrade at 1, so the one at 0 neither counts nor gives notice of
    // progress.
    ComponentUpgradesData::OnUpgradeRecieved(upgrades, 0);
    EXPECT_EQ(Lines(), "1/1 1/1 0/1 0/1");
    ComponentUpgradesData::OnUpgradeRecieved(upgrades, 1);
    EXPECT_EQ(Lines(), "1/1 1/1 1/1 0/1");
    // One notice each for the achievement, the reward and the right upgrade.
    EXPECT_EQ(marks, 3);
    Restart();
    GiveTurn();
    // The three finished objectives are kept, and the login alone holds the stage. A failed login
    // doesn't count.
    EXPECT_FALSE(IsPassed() || IsDropped());
    SocialManager::OnLogin(false, nullptr);
    EXPECT_FALSE(IsPassed());
    SocialManager::OnLogin(true, nullptr);
    EXPECT_TRUE(IsPassed());
}

TEST_F(Objectives, AnUpgradeThatHeTookBeforeIsFoundDone) {
    Start(R"({ "questLogicDoUpgrade": { "EntityType": "mill" } },)", [] {
        auto& upgrades = *Create("mill").GetData<ComponentUpgradesData>();
        // The kind's upgrades are empty entries in the table, so a recipe is put in by hand before
        // it can be taken. All this happens before the quest exists, so the objective has to find
        // the upgrade on the building and not wait for its event.
        upgrades.Upgrades[0].Upgrade = Make<UpgradeRecipeIncome>();
        upgrades.Upgrades[0].Upgrade->Init(*upgrades.Entity());
        upgrades.TakeUpgrade(upgrades.GetUpgrade(0), true);
    });
    GiveTurn();
    EXPECT_TRUE(IsPassed());
}

TEST_F(Objectives, WithoutAnythingToDoItOnTheQuestIsDroppedUnpaid) {
    // The town starts without a press, a maker of tin, land for sale or a reward to collect, and
    // the pearl is for level 3 and up, so none of these can be fulfilled.
    const std::string_view impossible[] = {
        R"("questLogicDoJob": { "EntityList": ["press"], "Objectives": [{}] })",
        R"("questLogicCollectMoney": { "ItemType": "tin", "Objectives": [{}] })",
        R"("questLogicGetDrop": { "PossibleItems": [ { "Item": "pearl", "MinLevel": 3 } ], "Objectives": [{}] })",
        R"("questLogicBuyArea": { "Kind": "Auto" })",
        R"("questLogicAchievementCollect": { "AbandonIfNoRewardsActive": true })",
    };
    std::string quests, names;
    for (size_t i = 0; i < std::size(impossible); ++i) {
        // The comma after the last name stays in the list, as the game's reader accepts it.
        names += Format(R"("q{0}",)", i);
        Data(Format("tables/quests/q{0}.json", i),
             Format(R"({ "id": {0}, "Reward": { "pip": 5 }, "stages": [ { "children": [ { {1} } ] } ] })", i + 10,
                    impossible[i]));
    }
    Data("templates/sections/QuestManager.json", Format(R"({ "questManager": { "isEnabled": true,
        "QuestGroups": [ { "Key": "side", "quests": [ {0} ], "UseQuestPending": false } ] } })",
                                                        names));
    StartTown();
    for (size_t i = 0; i < std::size(impossible); ++i)
        EXPECT_TRUE(QuestManager::Current()->IsComplete(QuestDatabase::Instance()[Format("q{0}", i)])) << impossible[i];
    // Each of the five quests would have paid 5 pips, so a single one finished instead of dropped
    // would show here.
    EXPECT_EQ(Count("pip"), 0);
}

TEST_F(Objectives, FriendsCountAsTheyComeAndTheirPresentsOnceHeIsHomeAgain) {
    Data("templates/sections/FriendReward.json", R"({ "friendReward": {
        "Prefab": "clickers/FriendGift", "Packs": [{ "Rewards": { "pip": 1 } }] } })");
    Start(R"({ "questLogicGainFriends": { "FriendsRequired": 2 } }, { "questLogicGetFriendReward": { "Count": 2 } },)");
    GiveTurn();
    EXPECT_EQ(Lines(), "0/2 0/2");
    for (const char* id : {"ann", "ben"}) {
        SocialManager::friends.emplace_back(Make<SocialData>())->SetId(id);
        // The whole list is announced each time, ann a second time with ben, and still the count
        // ends at two.
        SocialManager::OnFriendsLoaded(SocialManager::friends);
    }
    EXPECT_TRUE(At(0).IsComplete());
    for (const char* id : {"ann", "ben"}) {
        EXPECT_FALSE(IsPassed());
        VisitFriend({}, id);
        ClickerObject::Existing().front()->Collect();
        ReturnHome();
        // Coming home puts the stage at its first pause again, so the turn is given after each
        // visit. After the first one the count is at 1 of 2, and the stage must still hold.
        GiveTurn();
    }
    EXPECT_TRUE(IsPassed());
    EXPECT_EQ(Lines(), "2/2 2/2");
}

}
