/*
 * Plays quests written as small JSON texts and checks how their stages follow one another, what is
 * saved, which tier is chosen and what is paid. A test writes its quests, calls Start, which loads
 * the player, and then drives the run with Work or by completing the step that holds the stage.
 * Events become notes in a shared list that Heard empties.
 */
#include "QuestsTest.h"
#include "quests/steps/Tutorial.h"

namespace {

using QuestStages = QuestsTest;

std::string Tiers(std::string_view tiers) { return Format(R"({ "chore": { "Objectives": [ {0} ] } },)", tiers); }

void NoteStageBegin(const std::string& quest, int index, const std::string& stage) {
    QuestsTest::heard.push_back(Format("<{0}{1}{2}", quest, index, stage));
}
void NoteStageEnd(const std::string& quest, int index, const std::string& stage) {
    QuestsTest::heard.push_back(Format("{0}{1}{2}>", quest, index, stage));
}
void NoteProgress(QuestActions* stage, QuestLogic&) { QuestsTest::heard.push_back(stage->ToString()); }
void NoteReady(QuestActions*, QuestLogic&, bool ready) { QuestsTest::heard.push_back(ready ? "ready" : "unready"); }

TEST_F(QuestStages, SkippedAndEmptyStagesPassAndEarlyWorkCounts) {
    Quest('a', Format(R"("stages": [ { "name": "x", "questActions": { "Skip": true }, "children": [ {0} ] },
        { "name": "y" }, { "name": "z", "children": [ {0} ] },
        { "name": "w", "children": [ { "tutorialParallel": {}, "children": [ {1} {1} ] } ] } ])",
                      pause, chore));
    QuestActionsOrder::onGlobalActionBegin.Add<&NoteStageBegin>();
    QuestActionsOrder::onGlobalActionEnd.Add<&NoteStageEnd>();
    Start(Line("a"));
    EXPECT_EQ(Heard(), "<a1y a1y> <a2z +a");
    EXPECT_EQ(ChoreOf('a', 3).InstanceName(), "1_3_Linear");
    // Chores listen from the quest's beginning, so two units meet the default count of 2 in z and
    // w together, and completing the pause runs through to the end.
    Work(2);
    Running('a')->Active()->CurrentStage()->Complete();
    EXPECT_EQ(Heard(), "a2z> <a3w a3w> a0> -a");
    EXPECT_EQ(Count("coins"), 10);
}

TEST_F(QuestStages, AWeakStageIsNotPlayedAgainAfterALoad) {
    Quest('a', "", {std::string(pause) + std::string(weaken) + std::string(pause), std::string(chore)});
    Start(Line("a"));
    SaveAndReload();
    EXPECT_EQ(Running('a')->Active()->Index(), 0);
    Running('a')->Active()->CurrentStage()->Complete();
    // Past the weakening step the stage is saved as null, so a load goes on with index 1; before
    // it the load returned to index 0.
    EXPECT_TRUE(SavedSection("qm")["a"]["s"].AsArray()[0]["da"].AsArray()[0].IsNull());
    SaveAndReload();
    EXPECT_EQ(Running('a')->Active()->Index(), 1);
}

TEST_F(QuestStages, SavedObjectivesAreReadOnlyWhileTheStageHasAsMany) {
    Quest('a');
    Start(Line("a"));
    // For a stage of one objective 101 and 105 restore the progress, 201 and 1 don't: the hundreds
    // must match the count. The level is restored either way.
    for (auto [hash, progress] : {std::pair{101, 1}, {105, 1}, {201, 0}, {1, 0}}) {
        std::string stage = R"({"d":[{"obj":{"p":1}}],"l":7,"h":)" + ToText(hash) + "}";
        LoadWith({{"qm", R"({"a":{"s":[{"_i":1,"s":0,"da":[)" + stage + "]}]}}"}});
        EXPECT_EQ(ChoreOf('a').Obj()->progress, progress) << hash;
        EXPECT_EQ(Running('a')->Active()->LevelFixed, 7);
    }
}

TEST_F(QuestStages, TheLastTierThatTheLevelReachesIsChosen) {
    // List order decides, not the highest level: at 12 the three tiers are within reach and the
    // last written, 5, wins over 10. Quest b goes by its fixed level 6.
    std::string tiers = Tiers(R"({ "Level": 10 }, { "Level": 1 }, { "Level": 5 })");
    Quest('a', "", {tiers});
    Quest('b', Format(R"("stages": [ { "questActions": { "LevelFixed": 6 }, "children": [ {0} ] } ])", tiers));
    Start(Line("a") + Line("b"));
    EXPECT_EQ(ChoreOf('b').Obj()->Level, 5);
    for (auto [level, tier] : {std::pair{4, 1}, {5, 5}, {12, 5}}) {
        Me().SetLevel(level);
        ChoreOf('a').InitObjectives(true);
        EXPECT_EQ(ChoreOf('a').Obj()->Level, tier);
    }
}

TEST_F(QuestStages, WithoutATierAnObjectiveWaitsForTheLevel) {
    // Without a tier the chore has no objective, so even a count of 0 can't complete it. At level
    // 3 the tier appears and 0 of 0 is done.
    Quest('a', "", {Tiers(R"({ "Level": 3, "Count": 0 })")});
    Start(Line("a"));
    Me().SetLevel(2);
    SaveAndReload();
    EXPECT_TRUE(Running('a'));
    Me().SetLevel(3);
    EXPECT_TRUE(Quests().IsComplete(Q('a')));
}

TEST_F(QuestStages, EachRunGetsItsOwnCopyOfWhatWasWorkedOutAtTheOffer) {
    Quest('a', R"("UsePending": true)", {Tiers(R"({ "Bonus": { "gems": 1 } })")});
    Start(Line("a"));
    // Changed after the offer: the run still carries the 10 from back then, while the second run,
    // begun without an offer, works out 4.
    Chore::heap = 4;
    Quests().QuestPendingBegin();
    EXPECT_EQ(ChoreOf('a').Obj()->heapAtChoice, 10);
    ChoreOf('a').Obj()->Bonus[0].SetCount(9);
    Work(2);
    Quests().QuestBegin(Q('a'));
    const ChoreTier& again = *ChoreOf('a').Obj();
    EXPECT_EQ(std::tuple(again.progress, again.heapAtChoice, again.Bonus[0].Count()), std::tuple(0, 4, 1.0));
}

TEST_F(QuestStages, ASkippedObjectiveNeverHoldsItsStage) {
    Quest('a', "", {std::string(chore) + std::string(chore) + std::string(chore) + std::string(claim)});
    Start(Line("a"));
    Running('a')->Active()->GetObjectives()[0].Skip();
    ChoreOf('a', 0, 2).Skip();  // before its turn
    SaveAndReload();
    Running('a')->Active()->Show();
    EXPECT_EQ(ChoreOf('a', 0, 1).shown, 1);
    // With the outer two already skipped, this lets the stage reach the claim, without which
    // GetReward refuses.
    ChoreOf('a', 0, 1).Skip();
    EXPECT_TRUE(Quests().GetReward(Running('a')));
}

TEST_F(QuestStages, AnAbandonedQuestIsCompleteAndPaysNothing) {
    Quest('a', "", {R"({ "tutorialActionAbandon": {} },)" + std::string(pause), std::string(pause)});
    Quest('b', "", {std::string(pause) + std::string(chore)});
    Start(Line("ab"));
    // With no heap and no progress the chore asks to be abandoned, which takes effect when the
    // pause gives way to it.
    ChoreOf('b').Obj()->heapAtChoice = 0;
    Running('b')->Active()->CurrentStage()->Complete();
    EXPECT_TRUE(Quests().IsComplete(Q('a')) && Quests().IsComplete(Q('b')));
    EXPECT_EQ(Count("coins"), 0);
    EXPECT_TRUE(TutorialBase::Active().empty());
}

void ClaimAgain() { QuestManager::Current()->GetReward(QuestManager::Current()->ActiveQuests().at(0)); }

TEST_F(QuestStages, AClaimAddsBonusesAndFillsTheLevelWhileAnEndPaysWhatIsWritten) {
    Data("settings/PlayerExperience.json", R"({ "levels": [ { "Level": 1 } ] })");
    constexpr std::string_view reward = R"("Reward": { "coins": 10, "wheat": 500, "experience": 0 })";
    std::string work = Tiers(R"({ "Count": 0, "Bonus": { "coins": 5 } })");
    Quest('a', reward, {work + std::string(pause)});
    Quest('b', reward, {work + std::string(claim)});
    Start(Line("ab"));
    EXPECT_FALSE(Quests().GetReward(Running('a')));  // it was never put up
    Running('a')->Active()->CurrentStage()->Complete();
    EXPECT_EQ(std::tuple(Count("coins"), Count("wheat"), Items().Experience().Count()), std::tuple(10, 500, 0));

    // Claims again from inside the change of items that the first claim causes; the reward must
    // still be paid once.
    Items().ItemsUpdatedEvent.Add<&ClaimAgain>();
    EXPECT_TRUE(Quests().GetReward(Running('b')));
    // 10 coins from quest a, then 10 and the bonus of 5. The bonus goes into a copy, so the
    // quest's own reward keeps 10.
    EXPECT_EQ(std::tuple(Count("coins"), Count("wheat"), Me().Level()), std::tuple(25, 1000, 2));
    EXPECT_EQ(Q('b')->Reward[0].Count(), 10);
}

TEST_F(QuestStages, ProgressAndReadinessReachTheManagersListeners) {
    Quest('a', "", {std::string(chore) + std::string(pause)});
    Start(Line("a"));
    QuestManager::OnQuestUpdateProgress.Add<&NoteProgress>();
    QuestManager::OnQuestProgressReady.Add<&NoteReady>();
    ChoreOf('a').SetIsProgressReady(true);
    // Repeating the same state raises no event.
    ChoreOf('a').SetIsProgressReady(true);
    Work(2);
    EXPECT_EQ(Heard(), "+a ready a STG[0] a STG[0] unready");
}

TEST_F(QuestStages, SkippingCostsTheShareThatIsLeft) {
    // The share left sets the price, held between 1 and the full 100: 9 of 4 gives 1, -2 of 4
    // gives 100. A maximum of 0 counts as done.
    for (auto [progress, max, price] :
         {std::tuple{3, 4, 25}, {4, 4, 1}, {9, 4, 1}, {-2, 4, 100}, {0, 0, 1}, {93, 100, 7}})
        EXPECT_EQ(QuestActions::Objective(nullptr, "", progress, max).ScalePrice(100), price) << progress;
}

TEST_F(QuestStages, ALessonWaitsForAQuest) {
    for (char name : {'a', 'b'}) Quest(name);
    Start(Line("ab"));
    auto lesson = [&](std::string_view members) {
        auto& made = Build<Tutorial>(Format(R"({ "tutorial": {}, "children": [ { "tutorialActionAbandon": {} },
            { "tutorialConditionQuestComplete": { {0} } } ] })",
                                            members));
        made.Begin();
        return &made;
    };
    Tutorial *first = lesson(R"("Quest": "a")"), *second = lesson(R"("Quest": "b")");
    EXPECT_TRUE(first->IsPlaying());
    // Quest b begins only after a in their line, so it hasn't counted these units and the second
    // lesson goes on waiting.
    Work(2);
    EXPECT_FALSE(first->IsPlaying());
    EXPECT_TRUE(second->IsPlaying());
    EXPECT_FALSE(lesson(R"("Quest": "a")")->IsPlaying());
    EXPECT_TRUE(lesson(R"("Quest": "a", "ExecuteIfAlreadyComplete": false)")->IsPlaying());
    EXPECT_FALSE(lesson("")->IsPlaying());
}

}
