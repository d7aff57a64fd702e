/*
 * Plays quests through the quest manager and its windows: counting, claiming, buttons, offers and
 * what a reload keeps. A test first writes its quests with Quest(), whose names and ids pile up in
 * the fixture, then calls Start(), which lists them in one group and starts the player; a quest
 * written later would not be in that list. Collect() and Claim() return step texts that end in a
 * comma, so they can be joined with +.
 */
#include "engine/ui/Button.h"
#include "game_steps/quests/QuestsInterface.h"
#include "game_steps/quests/UIActiveQuest.h"
#include "game_steps/quests/UiActiveQuestButton.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestLogic.h"
#include "quests/lines/QuestManager.h"
#include "support/PlayerTest.h"
#include "support/TestInterface.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Quests that pay 5 coins unless they say otherwise. The barn has room for 100 things.
class QuestWindows : public PlayerTest {
protected:
    QuestWindows() {
        HideData("tables/quests");
        ItemKind("brick");
        ItemKind("bolt");
    }

    // Its one stage has these steps.
    void Quest(std::string_view name, std::string_view steps, std::string_view members = "",
               std::string_view stage = "") {
        // The members stand after the default Reward, so a test that passes its own Reward puts
        // that key there twice, and the later one counts: 60 bolts rather than 5 coins. Empty
        // members become a Level, as the comma after them needs something before it. Text for the
        // stage must bring its own comma.
        Data(Format("tables/quests/{0}.json", name),
             Format(R"({ "id": {0}, "icon": "bread", "Reward": { "coins": 5 }, {1},
                         "stages": [ { {2} "children": [ {3} ] } ] })",
                    ++quests, members.empty() ? R"("Level": 1)" : members, stage, steps));
        names += Format(R"("{0}", )", name);
    }
    // With pending, quests are offered and wait to be begun; without it the group begins them
    // itself, at most three at a time.
    void Start(bool pending = false) {
        Data("templates/sections/QuestManager.json", Format(R"({ "questManager": { "isEnabled": true, "QuestGroups": [
                 { "Key": "all", "MaxActive": 3, "UseQuestPending": {0}, "quests": [ {1} ] } ] } })",
                                                            pending ? "true" : "false", names));
        StartPlayer(TestInterface::With(R"({ "use": "windows/Quest" }, { "use": "windows/Storage" })",
                                        R"({ "use": "quests/Active" }, { "use": "quests/Notification" })",
                                        R"({ "use": "windows/ItemHint" })"));
        TestInterface::Settle();
    }
    static std::string Collect(std::string_view kind, std::string_view item, int count) {
        return Format(R"({ "questLogicCollect": { "QuestKind": "{0}", "Item": { "{1}": {2} } } },)", kind, item, count);
    }
    static std::string Claim(std::string_view mode) {
        return Format(R"({ "questActionPutReward": { "CollectMode": "{0}" } },)", mode);
    }

    static QuestActionsOrder* Running(std::string_view name) {
        return QuestManager::Current()->GetActive(QuestDatabase::Instance()[name]);
    }
    static bool IsOver(std::string_view name) {
        return QuestManager::Current()->IsComplete(QuestDatabase::Instance()[name]);
    }
    // Reads the first logic of the first stage, so the quest must still be running.
    static double Progress(std::string_view name) {
        return Running(name)->GetStage(0)->logic.at(0)->GetObjectivesInfo()->Progress;
    }
    static std::vector<std::string> Buttons() {
        std::vector<std::string> shown;
        for (auto* row : WidgetAt("Active").GetComponentsBelow<UiActiveQuestButton>())
            shown.push_back(row->QuestOrder() ? row->QuestOrder()->OwnerQuest->Name() : "?");
        return shown;
    }

    int quests = 0;
    std::string names;
};

TEST_F(QuestWindows, EachWayOfCollectingCountsItsOwn) {
    Quest("gain", Collect("Collect", "brick", 9));
    Quest("have", Collect("Store", "brick", 9));
    Quest("spend", Collect("Spend", "brick", 9));
    Start();
    Give("brick", 6);
    Items().RemoveItem(Stack("brick", 4));
    auto counts = [] { return std::vector{Progress("gain"), Progress("have"), Progress("spend")}; };
    EXPECT_THAT(counts(), ElementsAre(6, 2, 4));
    // 6 gained and 4 spent leave 2 in store. Those 2 tell nothing of the 6 and the 4, so these
    // counts must come through the save.
    SaveAndReload();
    EXPECT_THAT(counts(), ElementsAre(6, 2, 4));
    // Now 6 + 7 = 13 are gained and 2 + 7 = 9 are stored, both enough for 9, while the spent ones
    // stay at 4.
    Give("brick", 7);
    EXPECT_TRUE(IsOver("gain"));
    EXPECT_TRUE(IsOver("have"));
    EXPECT_FALSE(IsOver("spend"));
}

TEST_F(QuestWindows, ATapOnALineTellsMoreAboutItOrNothing) {
    ItemKind("pebble");
    ItemKind("shell");
    Data("languages/en/beach.json", R"({ "pebble": "Pebble", "pebble_info": "Lies on the beach.", "shell": "Shell" })");
    Quest("beach", Collect("Store", "pebble", 2) + Collect("Store", "shell", 1));
    Start();
    TapWidget("Active/Button");
    TestInterface::Settle();
    // The shell has a name but no shell_info text, so its line, the second, must open no hint. It
    // is tapped first, before the pebble's hint is there to be found.
    TapWidget("Quest/lines/Line:2/label");
    EXPECT_FALSE(FindWidget("ItemHint/description"));
    TapWidget("Quest/lines/Line/label");
    EXPECT_EQ(TextOf("ItemHint/description"), "Lies on the beach.");
}

TEST_F(QuestWindows, WhatWasBroughtIsTakenOnceAndARestartRightAfterPaysNothingMore) {
    Quest("bring", Collect("Bring", "brick", 3) + Claim("Manual"), R"("Reward": { "coins": 5, "experience": 1 })");
    Start();
    Give("brick", 4);
    TapWidget("Active/Button");
    TestInterface::Settle();
    EXPECT_EQ(TextOf("Quest/take/label"), Language::Get("take_reward"));
    EXPECT_EQ(TextOf("Quest/reward/label"), Language::Get("quest_in_return"));
    TapWidget("Quest/take");
    EXPECT_EQ(Count("brick"), 1);
    EXPECT_EQ(Count("coins"), 5);
    EXPECT_FALSE(IsOver("bring")) << "its experience is still to be seen";

    // Saved between the payment and the end of the quest. If the load took the quest for
    // unclaimed, the coins would grow to 10.
    SaveAndReload();
    RunFor(1);
    EXPECT_TRUE(IsOver("bring"));
    EXPECT_THAT(Buttons(), IsEmpty());
    EXPECT_EQ(Count("brick"), 1);
    EXPECT_EQ(Count("coins"), 5);
}

TEST_F(QuestWindows, AnAutomaticClaimWaitsForRoomAndCanBeTakenByHand) {
    for (const char* name : {"first", "second"})
        Quest(name, Collect("Collect", "brick", 1) + Claim("AutoComplete"), R"("Reward": { "bolt": 60 })");
    Start();
    // One brick completes both quests, but 50 bolts and 60 more are above the barn's 100, so
    // neither reward is paid by itself.
    Give("bolt", 50);
    Give("brick", 1);
    RunFor(1);
    EXPECT_EQ(Count("bolt"), 50) << "the barn has no room";
    TapWidget("Active/Button");
    TestInterface::Settle();
    EXPECT_EQ(TextOf("Quest/reward/label"), Language::Get("quest_reward"));
    // Taking by hand may overfill the barn, to 50 + 60 = 110; the automatic claim minds the room.
    TapWidget("Quest/take");
    EXPECT_EQ(Count("bolt"), 110);
    RunFor(1);
    EXPECT_TRUE(IsOver("first"));
    // 10 bolts stay, so the second reward now fits: 10 + 60 = 70.
    Items().RemoveItem(Stack("bolt", 100));
    Give("brick", 1);
    RunFor(1);
    EXPECT_EQ(Count("bolt"), 70);
    EXPECT_TRUE(IsOver("second"));
}

// The experience bar would begin with the reward, and tell of no new level.
TEST_F(QuestWindows, AnAutomaticClaimWaitsForTheEndOfALoad) {
    // The handler is passed as a template argument and cannot capture; a static local is reached
    // without that.
    static bool isSeen = false;
    Quest("ready", Collect("Store", "brick", 1) + Claim("AutoComplete"), R"("Reward": { "bolt": 60 })");
    Start();
    Give("bolt", 50);
    Give("brick", 1);
    // With the bolts gone the reward fits, but no time runs before the save, so the quest is saved
    // ready and unclaimed.
    Items().RemoveItem(Stack("bolt", 50));
    QuestManager::OnQuestClaimed.Add<[](QuestData&, const ItemList&) { isSeen = Me().Loaded(); }>();
    SaveAndReload();
    RunFor(1);
    EXPECT_TRUE(IsOver("ready"));
    EXPECT_TRUE(isSeen);
}

TEST_F(QuestWindows, OpensByItselfAndClosingItClaims) {
    Quest("open", Collect("Collect", "brick", 1) + Claim("AutoOpen"));
    Start();
    Give("brick", 1);
    TestInterface::Settle();
    ASSERT_THAT(TestInterface::OpenWindows(), ElementsAre("QuestsInterface"));
    EXPECT_EQ(Count("coins"), 0);
    TapWidget("Quest/closeButton");
    EXPECT_EQ(Count("coins"), 5);
    RunFor(1);
    EXPECT_TRUE(IsOver("open"));
}

TEST_F(QuestWindows, QuestsThatShowThemselvesAtOnceTakeTurns) {
    for (const char* kind : {"Spend", "Store"})
        Quest(kind, R"({ "questActionQuestWindow": {} },)" + Collect(kind, "brick", 9));
    Start();
    RunFor(1);
    std::vector<std::string> shown;
    // The window is looked up anew on each round, as the next quest opens only after the last was
    // closed. RunFor gives it the time, and the loop ends when none is open.
    for (; auto* window = GUIManager::GetOpened<QuestsInterface>(); RunFor(1)) {
        shown.push_back(window->Order()->OwnerQuest->Name());
        EXPECT_TRUE(FindWidget("Quest/show"));
        TapWidget("Quest/closeButton");
    }
    // The quest written last is shown first.
    EXPECT_THAT(shown, ElementsAre("Store", "Spend"));
}

TEST_F(QuestWindows, OnlyWhatThePlayerShouldSeeGetsAButtonWhichLeavesOnceClaimed) {
    const std::string wait = R"({ "tutorialActionPause": {} },)";
    Quest("plain", wait);
    Quest("forced", wait, "", R"("questActions": { "WindowStatus": "ForcedVisible" },)");
    Quest("hidden", Collect("Store", "brick", 9), "", R"("questActions": { "WindowStatus": "ForcedHidden" },)");
    // The closing wait keeps this quest running after its reward is claimed, so its button is seen
    // to leave by the claim and not by the end of the quest.
    Quest("usual", Collect("Store", "brick", 2) + Claim("Manual") + wait);
    Start();
    EXPECT_THAT(Buttons(), ElementsAre("forced"));
    // The other three quests fill the group, so this one is begun by hand.
    QuestManager::Current()->QuestBegin(QuestDatabase::Instance()["usual"]);
    EXPECT_THAT(Buttons(), ElementsAre("forced", "usual"));
    auto marks = [] {
        return Format("{0}{1}", FindWidget("Active/Button:2/progress") ? "progress" : "",
                      FindWidget("Active/Button:2/done") ? "done" : "");
    };
    Give("brick", 1);
    EXPECT_EQ(marks(), "progress");
    Give("brick", 1);
    EXPECT_EQ(marks(), "done");

    QuestManager::Current()->GetReward(Running("usual"));
    Frames(3);
    // Another quest's stage is announced while the button is on its way out, which must not cut
    // that short.
    QuestManager::OnQuestStage(*Running("forced"), *Running("forced")->Active());
    EXPECT_THAT(Buttons(), ElementsAre("forced", "usual")) << "it is just leaving";
    RunFor(1);
    EXPECT_TRUE(Running("usual"));
    EXPECT_THAT(Buttons(), ElementsAre("forced"));
    EXPECT_EQ(AllocationsIn([] { Frames(30); }), 0u);
}

TEST_F(QuestWindows, AfterARestartNoPastStageIsReadyAgain) {
    // Closes the children of the first stage and opens a second, inside the one stage that Quest()
    // writes.
    const std::string nextStage = "] }, { \"children\": [";
    Quest("long", Collect("Store", "brick", 1) + nextStage + Collect("Store", "bolt", 9));
    Start();
    Give("brick", 1);
    ASSERT_EQ(Running("long")->Active()->Index(), 1);
    SaveAndReload();
    RunFor(1);
    // As one does that could be paid for once more.
    Running("long")->GetStage(0)->logic.at(0)->SetIsProgressReady(true);
    // The list is built anew, so a shine would show if the past stage were still asked.
    UIActiveQuest::ResetList();
    EXPECT_FALSE(FindWidget("Active/Button/face/shine"));
    Running("long")->GetStage(1)->logic.at(0)->SetIsProgressReady(true);
    EXPECT_TRUE(FindWidget("Active/Button/face/shine"));
}

TEST_F(QuestWindows, ThePersonWithAnOfferKeepsOutOfTheWay) {
    Quest("offer", Collect("Store", "brick", 9), R"("GiverPrefab": "rosa")");
    Quest("aside", Collect("Store", "brick", 9));
    Start(/*pending*/ true);
    auto isSeen = [] { return bool(FindWidget("Notification/panel")); };
    RunFor(1.2);
    EXPECT_TRUE(isSeen());
    GUIManager::OpenWindow<QuestsInterface>();
    EXPECT_FALSE(isSeen());
    GUIManager::CloseAllWindows();
    EXPECT_TRUE(isSeen());
    // Beginning another quest sends the person away at once; a window opened and closed afterwards
    // brings the offer back.
    QuestManager::Current()->QuestBegin(QuestDatabase::Instance()["aside"]);
    EXPECT_FALSE(isSeen());
    TestInterface::Settle();
    GUIManager::OpenWindow<QuestsInterface>();
    GUIManager::CloseAllWindows();
    EXPECT_TRUE(isSeen());
    // Taking the offer begins the quest without opening its window. Its button comes second, as
    // buttons follow the order of beginning, not that of writing.
    TapWidget("Notification/panel");
    EXPECT_FALSE(isSeen());
    RunFor(0.1);
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    ASSERT_THAT(Buttons(), ElementsAre("aside", "offer"));
    EXPECT_TRUE(FindWidget("Active/Button:2/face/new"));
}
