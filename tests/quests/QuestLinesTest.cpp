/*
 * Tests quest lines: when quests are offered, begin, end and pay, and what a save, a load or a
 * restart keeps of them. The tests write quests and lines as data, start the game and drive it by
 * Work, level changes and time. Events are gathered as signs, which Heard returns and clears: "?a"
 * offered, "+a" begun, "~a" restored, "-a" ended. Saved texts name quests by number, a being 1, b
 * 2 and c 3.
 */
#include "QuestsTest.h"
#include "app/NewFarm.h"
#include "camera/InputRestrictions.h"
#include "core/Messages.h"
#include "quests/lines/UnlockConditionQuests.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/TutorialActionExecuteOnEnd.h"

namespace {

using QuestLines = QuestsTest;
// Makes the quests of a line wait as offers until QuestPendingBegin accepts them.
constexpr std::string_view accepted = R"("UseQuestPending": true)";

// The sign is a template argument because Add takes its listener as one, which leaves no room for
// a captured value.
template <char Sign> void Note() { QuestsTest::heard.push_back({Sign}); }
void NoteText(const std::string& text, float) { QuestsTest::heard.push_back(text); }
void BeginFirstLine() { QuestManager::Current()->QuestGroups[0]->Begin(); }

class QuestSaves : public QuestsTest, public testing::WithParamInterface<bool> {
protected:
    // False reloads within the running game, true restarts it; both must lead to the same events
    // and counts.
    static void Reload() { GetParam() ? Restart() : SaveAndReload(); }
};
INSTANTIATE_TEST_SUITE_P(InTheRunningGameAndAfterARestart, QuestSaves, testing::Bool());

TEST_P(QuestSaves, AQuestIsAcceptedHalfDoneLoadedFinishedAndPaidOnce) {
    // The chore takes two steps of work, and the claim then holds the quest until GetReward.
    Quest('a', R"("Brings": { "gems": 3 })", {std::string(chore) + std::string(claim)});
    Quest('b');
    Start(Line("ab", accepted));
    EXPECT_EQ(Heard(), "?a");
    Work();  // before acceptance it doesn't count
    EXPECT_EQ(Count("gems"), 0);
    EXPECT_TRUE(Quests().QuestPendingBegin());
    Work();
    // Only one of the two steps has counted, so there is nothing to claim yet.
    EXPECT_FALSE(Quests().GetReward(Running('a')));
    EXPECT_EQ(SavedSection("qm").ToJson(),
              R"({"ab":{"c":[],"s":[{"s":0,"da":[{"d":[{"obj":{"l":1,"p":1}}],"h":102,"l":0}],"_i":1}]}})");

    Reload();
    EXPECT_EQ(Heard(), "+a ~a");
    Work();
    ItemList paid;
    EXPECT_TRUE(Quests().GetReward(Running('a'), &paid));
    EXPECT_EQ(Heard(), "!a $a -a ?b");
    EXPECT_EQ(paid.size(), 1u);
    EXPECT_EQ(Count("coins"), 10);

    // A reload after the payment must not pay again: coins stay at 10 and gems at 3, and b is
    // still on offer.
    Reload();
    EXPECT_EQ(Heard(), "?b");
    EXPECT_EQ(Count("coins"), 10);
    EXPECT_EQ(Count("gems"), 3);
    EXPECT_TRUE(Quests().IsComplete(Q('a')));
    EXPECT_TRUE(Quests().GetObject().Children().empty());
}

TEST_P(QuestSaves, ARestoredQuestThatTheCapHoldsBackKeepsItsProgress) {
    Quest('a');
    Quest('b', R"("Level": 2)");
    Start(Line("a") + Line("b"), 1);
    // One of a's two steps is done when b, open from level 2, takes its place.
    Work();
    Me().SetLevel(2);
    Reload();  // the last line begins first, and takes the only place
    // This time a is saved while held back, so its progress has to survive without a running
    // quest.
    Reload();
    EXPECT_EQ(Heard(), "+a +b ~b");
    // The end of b frees the place, and a is restored with its step instead of beginning anew.
    Work(2);
    EXPECT_EQ(Heard(), "-b ~a");
    EXPECT_EQ(ChoreOf('a').Obj()->progress, 1);
}

TEST_P(QuestSaves, AQuestSavedBetweenItsClaimAndItsEndPaysNothingMore) {
    // The claim stage stays open after paying, which allows a save between the payment and the
    // quest's end.
    Quest('a', "", {R"({ "claim": { "lingers": true } })"});
    Start(Line("a"));
    EXPECT_TRUE(Quests().GetReward(Running('a')));
    EXPECT_FALSE(Quests().GetReward(Running('a')));
    Reload();
    // The claim is granted again so that the quest can reach its end, but the coins stay at 10.
    EXPECT_TRUE(Quests().GetReward(Running('a')));
    Running('a')->Active()->CurrentStage()->Complete();
    EXPECT_TRUE(Quests().IsComplete(Q('a')));
    EXPECT_EQ(Count("coins"), 10);
}

TEST_F(QuestLines, AQuestSavedWhileItsEndPaysIsNotPlayedAgain) {
    Quest('a');
    Start(Line("a"));
    // Saves from within the payment. That save must already hold the quest as complete, or loading
    // it would play the quest again on top of the 10 coins.
    Items().ItemsUpdatedEvent.Add<[] { Player::Current()->Save(); }>();
    Work(2);
    Await(Me().Load());
    EXPECT_TRUE(Quests().IsComplete(Q('a')));
    EXPECT_EQ(Count("coins"), 10);
}

TEST_F(QuestLines, AnotherProfileKeepsNothingOfTheFirst) {
    Quest('a');
    Quest('b');
    Quest('c');
    Start(Line("abc", R"("Timeout": 60)"));
    Work(2);  // b waits in the queue for the delay
    Heard();
    // The loaded profile replaces everything: a's completion and b's wait are gone, and only c
    // runs.
    LoadWith({{"qm", R"({"abc":{"s":[{"_i":3}]}})"}});
    EXPECT_EQ(Heard(), "~c");
    EXPECT_EQ(SavedSection("qm")["abc"]["s"].AsArray().Count(), 1u);
    EXPECT_FALSE(Quests().IsComplete(Q('a')));
}

TEST_F(QuestLines, AStageThatALoadStopsHandsOverToNoLesson) {
    Quest('a', "", {std::string(pause) + R"({ "tutorialActionExecuteOnEnd": {} },)" + std::string(chore)});
    Start(Line("a"));
    auto& lesson = Build<Tutorial>(Format(R"({ "tutorial": {}, "children": [ {0} ] })", pause));
    // The stage is looked up on each call, since the load in between stops the earlier one. The
    // lesson is set before the pause completes, so it is in place when the next stage takes over.
    auto handOver = [&] {
        QuestActions& stage = *Running('a')->Active();
        stage.Stages[1]->GetComponent<TutorialActionExecuteOnEnd>()->Actions = &lesson;
        stage.Stages[0]->Complete();
    };
    handOver();
    // The load comes before the chore is done. Being stopped is not an end, so the lesson must not
    // play.
    SaveAndReload();
    EXPECT_FALSE(lesson.IsPlaying());
    handOver();
    Work(2);
    EXPECT_TRUE(lesson.IsPlaying());
}

TEST_F(QuestLines, MalformedEntriesAreSkippedAndTheRestIsRead) {
    for (char name : {'a', 'b', 'c'}) Quest(name);
    Start(Line("abc"));
    // Values of the wrong type and numbers out of range must neither fail the load nor keep a from
    // running.
    for (std::string text : {R"({"abc":7})", R"({"abc":{"c":{},"o":"x","s":3}})",
                             R"({"abc":{"s":[{"_i":1,"s":-5,"da":[{"d":[4],"h":101,"l":1e99},[],{}]}]}})"}) {
        LoadWith({{"qm", text}});
        EXPECT_TRUE(Me().Loaded() && Running('a')) << text;
    }
    // Only 1 remains in "c", and once: 99 is no quest here, null, text and 1e30 are no ids, and
    // the second 1 repeats the first. In "s" the first entry for quest 3 counts, and the bare one
    // after it doesn't reset the progress.
    LoadWith({{"qm", R"({"abc":{"c":[99,null,"x",1e30,1,1],"s":[5,{"_i":77},{},
        {"_i":3,"s":0,"d":{"d":[{"obj":{"p":1}}],"h":101}},{"_i":3}]}})"}});
    EXPECT_EQ(SavedSection("qm")["abc"]["c"].ToJson(), "[1]");
    EXPECT_EQ(ChoreOf('c').Obj()->progress, 1);

    // A stage number past the end counts as finished, so a is complete and c, first in the saved
    // order, runs. The unknown 99 is reported and left out of the order.
    LoadWith({{"qm", R"({"abc":{"o":[3,99,2,1],"s":[{"_i":1,"s":2147483647}]}})"}});
    EXPECT_TRUE(TookOneError("Quest with id 99 not found"));
    EXPECT_TRUE(Quests().IsComplete(Q('a')) && Running('c'));
    EXPECT_EQ(SavedSection("qm")["abc"]["o"].ToJson(), "[3,2,1]");
}

TEST_F(QuestLines, BothCapsCountPendingQuestsAndAnExemptLineIgnoresTheCommonOne) {
    for (char name : std::string("abcdef")) Quest(name, name == 'c' ? R"("UsePending": true)" : "");
    // Merely offered, a, b and c already fill the common cap, so e has to wait while the exempt f
    // begins.
    Start(Line("f", R"("IgnoreCommonMaxCount": true)") + Line("e") + Line("cd") +
          Line("ab", R"("UseQuestPending": true, "MaxActive": 2)"));
    EXPECT_EQ(Heard(), "?a +f");
    EXPECT_EQ(Quests().QuestGroups[2]->GetQuestStatus(Q('c')), QuestList::QuestStatus::Pending);
    // Offers are announced one at a time: accepting a announces b, and accepting b announces c.
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(Quests().QuestPendingBegin());
    EXPECT_EQ(Heard(), "+a ?b +b ?c +c");
    EXPECT_FALSE(Quests().QuestPendingBegin());
    EXPECT_TRUE(TookOneError("Trying to begin NULL quest!"));
    // Only when a ends is a common place free, and e gets it.
    Quests().MarkComplete(Q('a'));
    EXPECT_EQ(Heard(), "-a +e");
}

TEST_F(QuestLines, QuestsWaitForLevelsAndOtherLinesAndBoundOnesArePassedOver) {
    Quest('a', R"("Level": 2, "LevelBinding": true)");
    Quest('b', R"("Level": 3, "LevelBinding": true)");
    // The null must be passed over, which leaves b as the one condition.
    Quest('c', R"("RequiredQuests": [null, "b"])");
    Start(Line("ab") + Line("c"));
    EXPECT_EQ(Heard(), "");
    // At level 3 the bound a of level 2 is passed over: it counts as complete without beginning or
    // paying. The level of b is reached exactly, so b begins.
    Me().SetLevel(3);
    Player::OnLevelUpAnimationCall(Me(), 3);
    EXPECT_TRUE(Quests().IsComplete(Q('a')));
    // Level 4 is past b's own, but b is already running and must be restored. The 10 coins are b's
    // alone.
    Me().SetLevel(4);
    SaveAndReload();
    Work(2);
    EXPECT_EQ(Heard(), "+b ~b -b +c");
    EXPECT_EQ(Count("coins"), 10);
}

TEST_F(QuestLines, WhatOneLinePassesOverOpensTheOthers) {
    Quest('a', R"("Level": 2, "LevelBinding": true)");
    Quest('b', R"("RequiredQuests": ["a"])");
    Start(Line("b") + Line("a"));
    Me().SetLevel(3);
    // Passing over a raises no event of its own, yet it has to open b, which waits in the other
    // line.
    Player::OnLevelUpAnimationCall(Me(), 3);
    EXPECT_EQ(Heard(), "+b");
}

TEST_F(QuestLines, AFarmThatBeginsAtALevelHasTheEarlierQuestsBehindIt) {
    Quest('a', R"("Level": 2)");
    Quest('b', R"("Level": 3, "RequiredQuests": ["a"])");
    Data("settings/PlayerExperience.json", R"({ "levels": [ { "Level": 1 } ] })");
    Start(Line("ab"));
    // At a beginning on level 3, a of level 2 counts as done though it was never played, and that
    // meets b's requirement.
    NewFarm::BeginAt(3);
    Await(Me().Load({}));
    EXPECT_EQ(Heard(), "+b");
}

TEST_F(QuestLines, TheDelayHoldsTheLineAndALevelUpStartsNone) {
    Quest('a');
    Quest('b');
    for (char name : {'c', 'd'}) Quest(name, R"("Level": 2)");
    // Four places in the line and under the cap leave only the delay and the levels to hold quests
    // back.
    Start(Line("abcd", R"("Timeout": 60, "MaxActive": 4)"), 4);
    Player::OnLevelUpAnimationCall(Me(), 1);
    // 55 + 2 seconds fall short of the 60; another 5 make 62, and b begins.
    Skip(55);
    RunFor(2);
    EXPECT_EQ(Heard(), "+a");
    RunFor(5);
    EXPECT_EQ(Heard(), "+b");
    // This delay runs out while c and d still lack their level, so the level-up begins both
    // together with no further wait.
    Skip(60);
    RunFor(2);
    Me().SetLevel(2);
    Player::OnLevelUpAnimationCall(Me(), 2);
    EXPECT_EQ(Heard(), "+c +d");
}

TEST_F(QuestLines, AWeakStageWithoutObjectivesHoldsAllLinesWhileTapsAreBlocked) {
    Quest('a', "", {std::string(weaken) + std::string(pause), std::string(chore)});
    Quest('b', R"("Level": 2)");
    Start(Line("a") + Line("b"));
    // With taps blocked and only a pause in the weak stage, b must not begin in its own line
    // either, although its level is reached.
    InputRestrictions::Block(Running('a')->Active(), InputRestrictions::Restrictions::Clicks);
    Me().SetLevel(2);
    Player::OnLevelUpAnimationCall(Me(), 2);
    EXPECT_EQ(Heard(), "+a");
    Running('a')->Active()->CurrentStage()->Complete();
    EXPECT_EQ(Heard(), "+b");
}

TEST_F(QuestLines, ListenersMayBeginTheLineFromItsOwnEvents) {
    for (char name : {'a', 'b'}) Quest(name, R"("Level": 2)");
    Start(Line("ab"));
    QuestList& line = *Quests().QuestGroups[0];
    line.OnBegin.Add<&Note<'['>>();
    // Calls Begin from inside Begin; the line must neither announce itself twice nor start a
    // second quest.
    line.OnBegin.Add<&BeginFirstLine>();
    line.OnEnd.Add<&Note<']'>>();
    line.OnEnd.Add<&BeginFirstLine>();
    Me().SetLevel(2);
    line.Begin();
    EXPECT_EQ(Heard(), "[ +a");
    Work(4);
    EXPECT_EQ(Heard(), "-a +b -b ]");

    line.EraseProgress();
    // With an empty heap both quests count as complete without beginning, so the line ends at once
    // and the 20 coins from the first round stay as they are.
    Chore::heap = 0;
    line.Begin();
    EXPECT_EQ(Heard(), "[ ]");
    EXPECT_EQ(line.CompleteQuests().size(), 2u);
    EXPECT_EQ(Count("coins"), 20);
}

TEST_F(QuestLines, ARunningQuestIsNotAbandonedAtALoadForWhatItUsedUp) {
    Quest('a');
    Start(Line("a"));
    Work();
    // An empty heap would keep a new quest from beginning, but a is under way and must be restored
    // so that its second step can pay.
    Chore::heap = 0;
    SaveAndReload();
    Work();
    EXPECT_EQ(Count("coins"), 10);
}

TEST_F(QuestLines, AQuestThatHasMovedToAnotherLineSinceTheSaveStaysDoneOrGoesOn) {
    for (char name : {'a', 'b', 'c'}) Quest(name);
    Start(Line("a") + Line("bc"));
    Heard();
    // The save has b as done and c as running under the first line, though both now belong to the
    // second. They are taken over there, and the first line begins its own a.
    LoadWith({{"qm", R"({"a":{"c":[2],"s":[{"s":0,"da":[{"d":[{"obj":{"l":1,"p":1}}],"h":102,"l":0}],"_i":3}]}})"}});
    EXPECT_EQ(Heard(), "~c +a");
    EXPECT_TRUE(Quests().QuestGroups[1]->IsComplete(Q('b')));
    EXPECT_FALSE(Quests().QuestGroups[0]->IsComplete(Q('b'))) << "or that line would end too early";
    EXPECT_EQ(ChoreOf('c').Obj()->progress, 1);
}

TEST_F(QuestLines, ForcedQuestsRunAndPayOnce) {
    for (char name : {'a', 'b', 'c'}) Quest(name);
    Start(Line("ab", accepted));
    EXPECT_TRUE(Quests().QuestBegin(Q('a')));
    EXPECT_FALSE(Quests().QuestBegin(Q('a')));
    // Forced to begin while still an offer, a must leave the offers when it ends; the next
    // acceptance fails and b is offered instead. It is listed as complete once and pays once.
    Quests().MarkComplete(Q('a'));
    EXPECT_FALSE(Quests().QuestPendingBegin());  // it was still on offer
    EXPECT_EQ(Quests().QuestPending(), Q('b'));
    EXPECT_EQ(Quests().QuestGroups[0]->CompleteQuests().size(), 1u);
    EXPECT_EQ(Count("coins"), 10);
    EXPECT_TRUE(Quests().QuestBegin(Q('c')));  // of no line
    SaveAndReload();
    EXPECT_TRUE(Running('c'));
}

TEST_F(QuestLines, SwitchedOffLinesDropTheirQuestsAndFreeTheirPlaces) {
    for (char name : {'a', 'b'}) Quest(name);
    Start(Line("a") + Line("b"), 2);
    Heard();
    // Both places are taken at this point. Work counts for nothing while the lines are off, and
    // both quests can begin again only if their places were freed.
    Quests().SetLinesEnabled(false);
    Work(2);
    EXPECT_EQ(Heard(), "");
    Quests().SetLinesEnabled(true);
    EXPECT_EQ(Heard(), "+b +a");
    EXPECT_EQ(Count("coins"), 0);
}

TEST_F(QuestLines, AShuffledOrderHoldsEveryQuestOnceAndIsSaved) {
    for (char name : std::string("abcdef")) Quest(name);
    Start(Line("abcdef"));
    QuestList& line = *Quests().QuestGroups[0];
    // A copy, because Shuffle reorders the line's own list.
    const QuestList::QuestRefs authored = line.Quests();
    line.Shuffle();
    const QuestList::QuestRefs shuffled = line.Quests();
    EXPECT_TRUE(shuffled != authored && std::ranges::is_permutation(shuffled, authored));
    SaveAndReload();
    EXPECT_TRUE(line.Quests() == shuffled);
}

TEST_F(QuestLines, DuringAVisitNothingBeginsAndNothingIsLost) {
    for (char name : {'a', 'b', 'c'}) Quest(name);
    Start(Line("abc", R"("Timeout": 5, "MaxActive": 2)"));
    Work();
    Player& host = VisitFriend({{"qm", R"({"abc":{"c":[1],"s":[{"_i":3,"s":0}]}})"}});
    // Seven seconds outlast the delay of 5, so b is due, but during the visit it must wait.
    RunFor(7);
    EXPECT_EQ(Heard(), "+a");
    // The host's quests are kept apart: a is complete there while one's own a is half done.
    EXPECT_TRUE(QuestHelpers::Quests(&host)->IsComplete(Q('a')));
    ReturnHome();
    // On return a is restored with its step, and the overdue b begins.
    EXPECT_EQ(Heard(), "~a +b");
    EXPECT_EQ(ChoreOf('a').Obj()->progress, 1);
}

TEST_F(QuestLines, ALockNamesWhatBlocksItAndOpensWhenThatEnds) {
    Data("languages/en/test.json", R"({ "title_b": "Bread", "title_c": "Cows", "not_begun": "Begin {0}" })");
    for (char name : {'a', 'b', 'c'}) Quest(name);
    Start(Line("abc"));
    Messages::OnMessageShowRequested.Add<&NoteText>();
    auto makeLock = [](std::string_view json) {
        auto lock = Make<UnlockConditionQuests>();
        DataReader().ReadObject(*lock, JsonValue::FromAuthored(json, "lock"));
        // False means still locked; the lock then waits for quest events and calls OnUnlocked
        // itself.
        EXPECT_FALSE(lock->Init(&Me()));
        lock->OnUnlocked.Add<&Note<'*'>>();
        return lock;
    };
    auto byEnd = makeLock(R"({ "RequiredLevel": 2, "QuestsComplete": ["a", "b"] })");
    auto byStart = makeLock(R"({ "QuestsStarted": ["c"] })"), dropped = makeLock(R"({ "QuestsStarted": ["c"] })");
    dropped->Unsubscribe();
    Work(2);
    Heard();
    // The level is named before the quests, though b is missing as well.
    EXPECT_FALSE(byEnd->IsUnlocked(true));
    EXPECT_EQ(Heard(), "Reach level 2 first");
    Me().SetLevel(2);
    EXPECT_FALSE(byEnd->IsUnlocked(false));
    // The extra key is used only for a quest that hasn't begun: b is running and gets the usual
    // text, while c gets "Begin {0}" with its title. The silent call before adds no message.
    EXPECT_FALSE(byEnd->IsUnlocked(true, "", "not_begun"));
    EXPECT_FALSE(byStart->IsUnlocked(true, "", "not_begun"));
    EXPECT_EQ(Heard(), "You need the quest “Bread” first Begin Cows");
    Work(2);
    // Each "*" follows the event that opened its lock: the end of b, then the beginning of c.
    // There is no third, since the dropped lock no longer listens.
    EXPECT_EQ(Heard(), "-b * +c *");
    EXPECT_TRUE(byEnd->IsUnlocked() && byStart->IsUnlocked());
}

}
