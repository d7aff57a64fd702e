/*
 * Checks when tutorials begin, how often they are counted as played, and when a running one keeps
 * the player from being saved. Scripts are loaded with the player and then looked up by their
 * savegame key; the counts are read back from the saved section "tut".
 */
#include "quests/steps/Tutorials.h"
#include "StepsTest.h"

namespace {

class TutorialsTest : public StepsTest {
protected:
    static std::string Script(std::string key, std::string start, std::string_view outline) {
        return R"({ "name": ")" + key + R"(", "tutorial": { "SavegameKey": ")" + key + R"(", "AutoStart": ")" + start +
               R"(" }, "children": [)" + Steps(outline) + "] },";
    }
    static Tutorial& Named(std::string_view key) {
        for (Tutorial* tutorial : Tutorial::Existing())
            if (tutorial->SavegameKey == key) return *tutorial;
        throw std::runtime_error("No such tutorial");
    }
};

void NoteEnd(Tutorial&, int count) { StepsTest::heard.push_back(Format("ended:{0}", count)); }
void NoteGlobalEnd(const std::string& key) { StepsTest::heard.push_back("over:" + key); }
void NoteRunnerEvent() { StepsTest::heard.push_back("runner"); }

TEST_F(TutorialsTest, ATutorialPlaysOnceIsCountedAndSavingWaitsForIt) {
    Tutorials::OnEnd.Add<&NoteEnd>();
    // These events are for plain runners: a tutorial raises neither, so no "runner" is expected in
    // the notes.
    TutorialBase::OnGlobalStartEvent.Add<&NoteRunnerEvent>();
    TutorialBase::OnGlobalStopEvent.Add<&NoteRunnerEvent>();
    StartPlayer(Script("intro", "Once", "a") + Script("never", "None", "n"));
    EXPECT_FALSE(Me().Save());
    Named("intro").CurrentStage()->Complete();
    EXPECT_EQ(Heard(), "+a -a ended:1");
    EXPECT_EQ(SavedSection("tut").ToJson(), R"({"intro":1})");
    Restart();
    Named("intro").TryBegin();
    EXPECT_EQ(Heard(), "");
}

TEST_F(TutorialsTest, OneThatIsSavedWhileWeakBeginsAgain) {
    StartPlayer(Script("intro", "Once", "a"));
    Named("intro").SetIsWeak(true);
    Restart();
    // Saved while weak, the run wasn't counted, so it begins from its first step after the
    // restart. Stopping it counts as played even when weak.
    EXPECT_EQ(Heard(), "+a +a");
    Named("intro").SetIsWeak(true);
    Named("intro").Stop();
    EXPECT_EQ(Tutorials::PlayCount(&Named("intro")), 1);
}

TEST_F(TutorialsTest, StrongTutorialsAreNamedAsBlockersAlsoAfterABreak) {
    StartPlayer(Script("A", "Once", "a") + Script("W", "Once", "w") + Script("B", "Once", "b"));
    Named("W").SetIsWeak(true);
    Named("A").Break();
    // The weak W isn't named, and a break alone doesn't release A; stopping or destroying does.
    EXPECT_THAT(Player::GetSaveBlockerList(), testing::HasSubstr("TutorialsBlocked: B, A"));
    Named("A").Stop();
    DestroyNow(&Named("B").GetObject());
    EXPECT_TRUE(Me().Save());
}

TEST_F(TutorialsTest, AVisitCancelsQuietlyAndAtHomeTheWholeScriptPlaysAgain) {
    Tutorials::OnEnd.Add<&NoteEnd>();
    Tutorial::OnGlobalTutorialEnd.Add<&NoteGlobalEnd>();
    StartPlayer(Script("daily", "EveryTime", "(a! b!) c"));
    Named("daily").Undo().Add(&Me(), [] { heard.push_back("undo"); });
    Named("daily").SetIsWeak(true);
    Heard();
    VisitFriend();
    // A visit ends the run without a count: "ended" isn't heard, though the global end is. At home
    // it starts from a again, not from c.
    EXPECT_EQ(Heard(), "-c undo over:daily");
    ReturnHome();
    EXPECT_EQ(Heard(), "+a -a +b -b +c");
}

TEST_F(TutorialsTest, AStepThatFailsAsALoadCancelsItBlocksNoSaves) {
    StartPlayer(Script("intro", "Once", "(a)"));
    Probe& step = *Named("intro").GetObject().GetComponentBelow<Probe>();
    step.onEnd = [] { throw std::runtime_error("broken"); };
    // The undo belongs to the inner branch, not to the tutorial, and must run although the step's
    // end throws.
    step.Owner()->Undo().Add(&step, [] { heard.push_back("undo"); });
    // A loaded count of 1 says that the tutorial was played, which cancels the run in progress.
    LoadWith({{"tut", R"({"intro":1})"}});
    EXPECT_TRUE(TookOneError("broken"));
    EXPECT_EQ(Heard(), "+a -a undo");
    EXPECT_TRUE(Me().Save());
}

TEST_F(TutorialsTest, OnlyRealCountsAreWrittenBack) {
    StartPlayer();
    // A count of 0, an empty key and a text are dropped.
    LoadWith({{"tut", R"({"a":2,"b":0,"":4,"c":"many"})"}});
    EXPECT_EQ(SavedSection("tut").ToJson(), R"({"a":2})");
}

TEST_F(TutorialsTest, AFarmFromBeforeTheLessonsPassesThoseOfItsLowerLevels) {
    StartPlayer(Script("first", "Once", "a") + Script("second", "None", "b") + Script("third", "None", "c"));
    Named("first").level = 1, Named("second").level = 4, Named("third").level = 5;
    Named("first").Stop();
    // At level 5 the tutorials of levels 1 and 4 are passed, the third isn't. An unknown key such
    // as "arrival" doesn't prevent it, but a saved count for "first" does.
    const std::pair<const char*, const char*> cases[] = {{"{}", R"({"first":1,"second":1})"},
                                                         {R"({"arrival":1})", R"({"arrival":1,"first":1,"second":1})"},
                                                         {R"({"first":1})", R"({"first":1})"}};
    for (const auto& [saved, counted] : cases) {
        LoadWith({{"tut", saved}, {ProfileKey::Level, "5"}});
        EXPECT_FALSE(Named("first").IsPlaying());
        EXPECT_EQ(SavedSection("tut").ToJson(), counted);
    }
}

}
