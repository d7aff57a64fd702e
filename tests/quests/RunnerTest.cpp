/*
 * Runs small scripts of probes through TutorialBase and checks the order of events and hooks, what
 * ends a run, and how steps behave when they are completed, left by a jump or destroyed. Ear notes
 * the global events in the same list in which the probes note their beginnings and ends, so one
 * expected text shows how they interleave.
 */
#include "StepsTest.h"
#include "camera/InputRestrictions.h"
#include "quests/steps/TutorialActionExecuteOnEnd.h"

namespace {

using Restrictions = InputRestrictions::Restrictions;

class Ear : public Object {
public:
    Ear() {
        TutorialBase::OnGlobalStartEvent.Add<&Ear::Start>(this);
        TutorialBase::OnGlobalStopEvent.Add<&Ear::Stop>(this);
        TutorialBase::OnGlobalContinueEvent.Add<&Ear::Continue>(this);
        TutorialBase::OnGlobalStageBegin.Add<&Ear::First>(this);
        TutorialBase::OnGlobalStageEnd.Add<&Ear::Ends>(this);
        TutorialStage::OnStageBegin.Add<&Ear::Begins>(this);
    }
    std::string stopsAt;

private:
    void Note(std::string what) {
        StepsTest::heard.push_back(what);
        // The note is written first, so the stop it causes comes after it. An empty stopsAt
        // matches no note.
        if (what == stopsAt) last->Stop();
    }
    // The runner is kept before the note, which may already stop it.
    void Start(TutorialBase& runner) { last = &runner, Note("start"); }
    void Stop() { Note("stop"); }
    void Continue(TutorialBase&, int index) { Note(ToText(index)); }
    void First(TutorialBase&, TutorialStage& stage) { Note("first:" + stage.GetName()); }
    void Ends(TutorialBase&, TutorialStage& stage) { Note("end:" + stage.GetName()); }
    void Begins(TutorialStage& stage) { Note("begin:" + stage.GetName()); }
    Ref<TutorialBase> last;
};

using RunnerTest = StepsTest;

TEST_F(RunnerTest, EventsAndHooksComeInTheirOrder) {
    Ear ear;
    // The number is the index of the stage that comes next; after the last of three it is 3,
    // followed by the stop.
    Runner("a! b c").Begin();
    EXPECT_EQ(Heard(), "start first:a begin:a +a end:a -a 1 begin:b +b");
    EXPECT_THAT(TutorialBase::Active(), ElementsAre(runner));

    Step("c").Complete();
    EXPECT_EQ(Heard(), "") << "before its turn it is only marked";
    Step("b").Complete();
    Step("b").Complete();
    EXPECT_EQ(Heard(), "end:b -b 2 begin:c +c");
    // A jump ends the current step and begins its target without an index event.
    runner->StateChange(&Step("b"));
    EXPECT_EQ(Heard(), "end:c -c begin:b +b");
    EXPECT_FALSE(Step("c").IsComplete());
    Step("b").Complete();
    Heard();
    Step("c").Complete();
    EXPECT_EQ(Heard(), "end:c -c 3 stop");
    EXPECT_THAT(TutorialBase::Active(), IsEmpty());
    runner->Stop();
    EXPECT_EQ(Heard(), "");
}

TEST_F(RunnerTest, ARefusedBeginRaisesOnlyTheStopEvent) {
    Ear ear;
    Runner("").Begin();
    EXPECT_EQ(Heard(), "stop");
    Runner("a").Begin();
    runner->Undo().Add(runner.Get(), [] { heard.push_back("undo"); });
    Heard();
    // Beginning a run that is already playing is refused: the stop event comes, but the run and
    // its undo stay as they are.
    runner->Begin();
    EXPECT_EQ(Heard(), "stop");
    EXPECT_TRUE(runner->IsPlaying() && Step("a").IsPlaying());
}

TEST_F(RunnerTest, EveryRealEndUndoesOnceAndLiftsRestrictions) {
    // Stop and a jump to null raise the stop event, Break and Destroy don't, and destroying the
    // object at once skips the step's end too. The undo runs in the five cases.
    const std::pair<std::function<void()>, std::string> endings[] = {
        {[&] { runner->Stop(); }, "end:a -a undo stop"},
        {[&] { runner->StateChange(nullptr); }, "end:a -a undo stop"},
        {[&] { runner->Break(); }, "end:a -a undo"},
        {[&] { runner->Destroy(); }, "end:a -a undo"},
        {[&] { DestroyNow(&runner->GetObject()); }, "undo"},
    };
    Ear ear;
    for (const auto& [end, expected] : endings) {
        Runner("a").Begin();
        InputRestrictions::Block(Step("a").TargetsKey(), Restrictions::Map);
        runner->Undo().Add(Probe::StaticType(), [] { heard.push_back("replaced"); });
        // The same key replaces the undo added before it. The next one throws, which must not keep
        // the others from running.
        runner->Undo().Add(Probe::StaticType(), [] { heard.push_back("undo"); });
        runner->Undo().Add(&Step("a"), [] { throw std::runtime_error("broken"); });
        Heard();
        end();
        EXPECT_EQ(InputRestrictions::GetRestrictions(), Restrictions::None) << expected;
        if (runner) Destroy(&runner->GetObject());
        Frames();
        EXPECT_EQ(Heard(), expected);
        EXPECT_TRUE(TookOneError("broken"));
        EXPECT_THAT(TutorialBase::Active(), IsEmpty());
    }
}

TEST_F(RunnerTest, AListenerMayStopTheRunAtAnyMoment) {
    // A stop during the first event keeps the step from beginning, while one during end:a still
    // lets the step end.
    const std::pair<std::string, std::string> cases[] = {
        {"start", "start stop"},
        {"first:a", "start first:a stop"},
        {"end:a", "start first:a begin:a +a end:a -a stop"},
        {"1", "start first:a begin:a +a end:a -a 1 stop"},
    };
    Ear ear;
    for (const auto& [moment, expected] : cases) {
        ear.stopsAt = moment;
        Runner("a! b").Begin();
        EXPECT_EQ(Heard(), expected);
        EXPECT_EQ(runner->StageIndex(), -1);
    }
}

TEST_F(RunnerTest, AStepMayDestroyItsRunnerButNotKeepItFromStopping) {
    Runner("(a! b) c");
    // The runner goes while the end of its nested step is still being handled; b and c must not
    // begin.
    Step("a").onEnd = [&] { DestroyNow(&runner->GetObject()); };
    runner->Begin();
    EXPECT_EQ(Heard(), "+a -a");

    Runner("a b").Begin();
    // A jump asked for while the run is stopping is ignored.
    Step("a").onEnd = [&] { runner->StateChange(&Step("b")); };
    runner->Stop();
    EXPECT_EQ(Heard(), "+a -a");
}

TEST_F(RunnerTest, NothingAdvancesOnAFriendsFarm) {
    Runner("a b").Begin();
    VisitFriend();
    Step("a").Complete();
    EXPECT_EQ(Heard(), "+a");
}

TEST_F(RunnerTest, UpdatesComeOnceAFrameUntilTheStepEnds) {
    Runner("a b").Begin();
    Step("a").EnableUpdate();
    Step("a").EnableUpdate();
    Player::Create();
    Frames(2);
    // The third counted frame. Enabling twice doesn't double the updates, and the two frames after
    // completion add none: 2 + 1 = 3.
    EXPECT_EQ(AllocationsIn([] { Frames(); }), 0);
    Step("a").Complete();
    Frames(2);
    EXPECT_EQ(Step("a").updates, 3);
}

TEST_F(RunnerTest, ADelayedCompletionConcernsOnlyThatRunOfTheStep) {
    Runner("L(a b c)").Begin();
    Step("a").CompleteDelayed(2);
    // The step is marked at once, but the branch moves on only after the 2 seconds.
    EXPECT_TRUE(Step("a").IsComplete());
    RunFor(1.9);
    EXPECT_EQ(Heard(), "+a");
    RunFor(0.2);
    EXPECT_EQ(Heard(), "-a +b");

    Step("b").CompleteDelayed(-1);
    // Beginning b again drops the completion that its earlier run had pending, so it isn't ended
    // by it.
    Step<OpenBranch>("L").StateChange(&Step("b"));
    Frames(2);
    EXPECT_EQ(Heard(), "-b +b");
    Step("b").CompleteDelayed(-1);
    DestroyNow(&runner->GetObject());
    Frames(2);
    EXPECT_EQ(Heard(), "");
}

TEST_F(RunnerTest, AStepWithoutAnOwnerLooksForOneOnItsObject) {
    Runner("a");
    auto& listed = runner->GetObject().AddComponent<Probe>();
    listed.SetName("listed");
    // Put in by hand, the step has no owner; on completion it finds the runner on its own object
    // and goes on with an error. A step outside the list finds none.
    runner->Stages.insert(runner->Stages.begin(), &listed);
    runner->Begin();
    listed.Complete();
    EXPECT_TRUE(TookOneError("Owner is not assigned: listed"));
    EXPECT_EQ(Heard(), "+listed -listed +a");

    runner->GetObject().AddComponent<Probe>().Complete();
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::_, testing::HasSubstr("Owner not found in components!")));
}

TEST_F(RunnerTest, AWaitTakesTheTargetsAwayAndGivesThemBackAlsoAfterAJump) {
    Runner("a", R"({ "name": "wait", "tutorialActionWait": { "Seconds": 2.5, "TemporaryRemoveTargets": true } },
                   { "name": "back", "tutorialActionGoTo": { "Target": "#a" } })")
        .Begin();
    SceneObject& button = SceneObject::Create("button");
    runner->UITargets().push_back(&button);
    InputRestrictions::Block(runner, Restrictions::UI);
    // A callback rather than a copy of the targets, so the button is blocked while the wait has
    // taken them away.
    InputRestrictions::Allow(runner, Restrictions::None, [runner = runner] { return runner->UITargets(); });

    Step("a").Complete();
    RunFor(2.4);
    EXPECT_TRUE(InputRestrictions::CheckUIClickBlocked(&button, false));
    RunFor(0.2);
    EXPECT_EQ(Heard(), "+a -a +a");
    EXPECT_FALSE(InputRestrictions::CheckUIClickBlocked(&button, false));

    Step("a").Complete();
    // Jumping out of the wait must return the button once and cancel its timer, or the 3 seconds
    // would bring another jump.
    runner->StateChange(&Step("a"));
    RunFor(3);
    EXPECT_EQ(Heard(), "-a +a");
    EXPECT_EQ(runner->UITargets().size(), 1);
}

TEST_F(RunnerTest, StepsLabelThemselves) {
    Runner("a", R"({ "name": "wait", "tutorialActionWait": { "Seconds": 2.5 } },
                   { "name": "frame", "tutorialActionWait": { "Seconds": 0 } },
                   { "name": "back", "tutorialActionGoTo": { "Target": "#a" } },
                   { "name": "nowhere", "tutorialActionGoTo": {} },
                   { "name": "round", "tutorialActionGoTo": { "Target": "#round" } },
                   { "name": "code", "tutorialActionExecute": {} })");
    // A jump that targets itself is labelled GoTo GoTo, as asking for its target's full label
    // would never end.
    for (auto [step, label] : {std::pair{"wait", "Wait for 2.5 seconds"},
                               {"frame", "Wait for update"},
                               {"back", "GoTo a"},
                               {"nowhere", "GoTo NULL"},
                               {"round", "GoTo GoTo"},
                               {"code", ""}})
        EXPECT_EQ(Step<TutorialStage>(step).GetName(), label);
}

TEST_F(RunnerTest, TheLastHandOverBeginsItsTutorialWhenTheRootStops) {
    auto tutorial = [&](std::string_view outline) {
        return &Build<Tutorial>(R"({ "tutorial": {}, "children": [)" + Steps(outline) + "] }");
    };
    Runner("",
           R"({ "name": "one", "tutorialActionExecuteOnEnd": {} }, { "name": "two", "tutorialActionExecuteOnEnd": {} },
                  { "tutorialActionPause": {} })");
    Step<TutorialActionExecuteOnEnd>("one").Actions = tutorial("x!");
    Step<TutorialActionExecuteOnEnd>("two").Actions = tutorial("y!");
    runner->Begin();
    EXPECT_EQ(Heard(), "");
    // Of two hand-overs the later one replaces the first, so x is never begun. Destroying the
    // runner begins neither.
    runner->Stop();
    EXPECT_EQ(Heard(), "+y -y");
    runner->Begin();
    runner->Destroy();
    EXPECT_EQ(Heard(), "");
}

}
