/*
 * Checks how tutorial branches walk through their steps: in a row, in parallel, after jumps, and
 * while steps are added, removed or completed out of turn. Runner builds a tree from a short
 * notation, with round brackets for a linear branch, square ones for a parallel branch and "!" for
 * a step that completes as it begins. The probes write "+name" when they begin and "-name" when
 * they end, and Heard returns what was written since it was last called.
 */
#include "StepsTest.h"
#include "camera/InputRestrictions.h"
#include "quests/steps/TutorialActionExecute.h"
#include "quests/steps/TutorialParallel.h"

namespace {

using Restrictions = InputRestrictions::Restrictions;
using StateRes = OpenBranch::StateRes;

class BranchesTest : public StepsTest {
protected:
    OpenBranch& Branch(std::string_view name = "L") { return Step<OpenBranch>(name); }
    Probe& AddProbe(std::string_view name, int position = -1) {
        auto& probe = Branch().AddStage<Probe>(position);
        probe.SetName(name);
        return probe;
    }
};

TEST_F(BranchesTest, EmptyBranchesCompleteAtOnceUnlessTheyAreToWait) {
    Runner("() [] a! L() b");
    Branch().continueOnEmpty = false;
    EXPECT_EQ(runner->GetCost(), 2 + 0 + 1 + 2 + 1);
    runner->Begin();
    EXPECT_EQ(Heard(), "+a -a");
    Branch().Complete();
    EXPECT_EQ(Heard(), "+b");
}

// The first step, a, is begun although it was completed while the branch was idle. Further on b
// and f, completed likewise, and the destroyed d are passed over, and the steps after them still
// get their turn.
TEST_F(BranchesTest, AStepThatIsCompleteOrGoneIsPassedOverAndCostsNoOther) {
    Runner("z L(a b c d e f)").Begin();
    Step("a").Complete();
    Step("b").Complete();
    Step("f").Complete();
    DestroyNow(&Step("d"));
    EXPECT_EQ(Heard(), "+z") << "an idle branch doesn't move";
    for (auto name : {"z", "a", "c", "e"}) Step(name).Complete();
    EXPECT_EQ(Heard(), "-z +a -a +c -c +e -e");
    EXPECT_FALSE(runner->IsPlaying());
}

TEST_F(BranchesTest, ABranchThatStopsAtItsEndPlaysWhatIsAddedAndAsksAgain) {
    Runner("L(a!) z");
    std::vector answers{StateRes::Repeat, StateRes::Stop, StateRes::Stop};
    size_t asked = 0;
    // Repeat asks again at once without replaying a. The call of at() would throw on a fourth
    // question, so the last TryContinue has to leave the branch without asking.
    Branch().onLast = [&] { return answers.at(asked++); };
    runner->Begin();
    EXPECT_EQ(asked, 2);
    AddProbe("b").instant = true;
    Branch().TryContinue();
    EXPECT_EQ(Heard(), "+a -a +b -b");
    EXPECT_EQ(asked, 3);
    Branch().TryContinue();
    EXPECT_EQ(Heard(), "+z");
}

TEST_F(BranchesTest, StepsAddedDuringARunGoWithItAndRemovedOnesStayAway) {
    Runner("L(a b c) z").Begin();
    Step("a").Complete();
    // x goes in before the playing step and so isn't played in this run, while y at the end is.
    // Removing a and c shifts the positions, which must not make the branch lose its place.
    Ref<Probe> before = &AddProbe("x", 0), after = &AddProbe("y");
    Branch().RemoveStage(&Step("c"));
    Branch().RemoveStage(&Step("a"));
    Step("b").Complete();
    after->Complete();
    EXPECT_EQ(Heard(), "+a -a +b -b +y -y +z");
    Frames();
    // Added steps are destroyed once the run is over, which the weak references show after a
    // frame.
    EXPECT_FALSE(before || after);
    EXPECT_THAT(Branch().GetStages(), ElementsAre(&Step("b")));
    EXPECT_THROW(Branch().AddStage(Tutorial::StaticType()), std::invalid_argument);
}

TEST_F(BranchesTest, APlayingStepThatIsRemovedEndsAndCostsNoOther) {
    Runner("L(a b) z").Begin();
    Branch().RemoveStage(&Step("a"));
    Branch().TryContinue();
    EXPECT_EQ(Heard(), "+a -a +b");
}

TEST_F(BranchesTest, ABranchThatCompletesAsItBeginsPlaysNothing) {
    Runner("L(a) z");
    Branch().onBegin = [&] { Branch().Complete(); };
    runner->Begin();
    EXPECT_EQ(Heard(), "+z");
}

TEST_F(BranchesTest, AJumpBackPlaysEverythingFromItsTargetAgain) {
    Runner("L(M(a! b!) (c! d!) e)").Begin();
    Heard();
    Branch().StateChange(&Branch("M"));
    EXPECT_EQ(Heard(), "-e +a -a +b -b +c -c +d -d +e");
}

TEST_F(BranchesTest, AnActionThatJumpsBackRunsAgainInTheNextRound) {
    Runner("L(a) z");
    int rounds = 0;
    Branch().onBegin = [&] {
        // Adds the action after a. Its first two calls jump back to a and the third lets the
        // branch end, so a plays three times.
        Branch().AddStage<TutorialActionExecute>().Action = Callback<>([&] {
            if (++rounds < 3) Branch().StateChange(&Step("a"));
        });
    };
    runner->Begin();
    for (int i = 0; i < 3; ++i) Step("a").Complete();
    EXPECT_EQ(Heard(), "+a -a +a -a +a -a +z");
}

TEST_F(BranchesTest, PrivateTargetsHideTheOwnersAndTheirRestrictionsEndWithTheBranch) {
    Runner("L((a)) z");
    runner->UITargets().push_back(&runner->GetObject());
    EXPECT_EQ(Step("a").UITargets().size(), 1);
    Branch().SetPrivateTargetStorage(true);
    runner->Begin();
    EXPECT_THAT(Step("a").UITargets(), IsEmpty());
    InputRestrictions::Block(Step("a").TargetsKey(), Restrictions::Map);
    Step("a").Complete();
    EXPECT_EQ(InputRestrictions::GetRestrictions(), Restrictions::None);
    runner->GetObject().SetName("Lesson");
    // The owner's name is cut to four letters before the kind of branch is added.
    EXPECT_EQ(Branch().InstanceName(), "Less_Linear");
}

TEST_F(BranchesTest, AParallelBranchWaitsForAllOrForAny) {
    Runner("[(a!) (b) (c)] z").Begin();
    Step("c").Complete();
    EXPECT_EQ(Heard(), "+a -a +b +c -c");
    Step("b").Complete();
    EXPECT_EQ(Heard(), "-b +z");

    Runner("P[(a) (b!) (c)] z");
    Step<TutorialParallel>("P").AnyIsFine = true;
    runner->Begin();
    // b completes as it begins, so c isn't begun at all and a, still playing, is ended.
    EXPECT_EQ(Heard(), "+a +b -b -a +z");
}

// Completing L by hand while a still plays writes no "-a". Its undo and the restriction held by L
// last until b completes the parallel branch. After the jump back L has two stages, M and the
// pause of the new run.
TEST_F(BranchesTest, AChildThatCompletedIsNeverEndedButUndoneWithItsParallelBranch) {
    Runner("P[L(M(a)) (b)] z");
    Branch().onBegin = [&] { Branch().AddPause(); };
    runner->Begin();
    Step("a").Owner()->Undo().Add(&Step("a"), [] { heard.push_back("undo"); });
    InputRestrictions::Block(&Branch(), Restrictions::Map);
    Branch().Complete();
    EXPECT_EQ(Heard(), "+a +b");
    Step("b").Complete();
    EXPECT_EQ(Heard(), "-b undo +z");
    EXPECT_EQ(InputRestrictions::GetRestrictions(), Restrictions::None);

    runner->StateChange(&Step<TutorialParallel>("P"));
    EXPECT_EQ(Heard(), "-z +a +b");
    EXPECT_EQ(Branch().Stages.size(), 2) << "the first run's pause is gone";
}

}
