/*
 * Checks coroutine tasks, the gate that admits one holder at a time, and disk work done in the
 * background. The fixture's coroutines write letters into one shared trace while the test advances
 * the frames by hand, so a single string shows which step ran and in what order. Templates let the
 * same body run as a Task<> or as a Routine.
 */
#include "engine/object/TaskGate.h"
#include "engine/system/BackgroundDisk.h"
#include "support/GameTest.h"

namespace {

class TaskTest : public GameTest {
protected:
    // Coroutines that still wait use trace and gate through this, so they must end before those
    // members are destroyed.
    ~TaskTest() override { TaskLoop::EndAll(); }

    Task<int> Late(int value, int milliseconds) {
        trace += 's';
        co_await Milliseconds(milliseconds);
        if (value < 0) throw std::runtime_error("negative");
        co_return value;
    }
    template <class Kind> Kind Note(Task<int> task) {
        try {
            int value = co_await task;
            trace += ToText(value);
        } catch (const std::exception& failure) {
            trace += failure.what();
        }
    }
    // The permit lives in the coroutine's frame, so it is given back whether the body finishes,
    // throws or is destroyed while it waits.
    template <class Kind> Kind Pass(char name, bool fails = false) {
        auto permit = co_await gate.Enter();
        trace += name;
        co_await Milliseconds(100);
        trace += '.';
        if (fails) throw std::runtime_error("inside");
    }
    Component& Host() { return SceneObject::Create("Host").AddComponent<Component>(); }

    std::string trace;
    TaskGate gate;
};

}

TEST_F(TaskTest, StartsAtOnceAndEndsForAllWhoAwaitItInOneFrame) {
    Task<int> task = Late(7, 500);
    Note<Task<>>(task);
    Host().StartRoutine(Note<Routine>(task));
    Frames(29);
    EXPECT_EQ(trace, "s");
    EXPECT_EQ(AllocationsIn([] { Frames(1, 0); }), 0u);
    Frames();
    EXPECT_EQ(trace, "s77");
    // Awaiting a finished task goes on at once and adds the third 7; an empty task yields the
    // final 0.
    EXPECT_TRUE(Note<Task<>>(task).IsDone());
    EXPECT_TRUE(Note<Task<>>({}).IsDone());
    EXPECT_EQ(trace, "s7770");
}

TEST_F(TaskTest, AFailureReachesWhoAwaitsItAndElseTheLog) {
    Note<Task<>>(Late(-1, 0));
    Host().StartRoutine(Note<Routine>(Late(-1, 0)));
    Frames();
    EXPECT_EQ(trace, "ssnegativenegative");
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());

    // Stopped before the failure comes, the routine no longer awaits it, so the error goes to the
    // log.
    Host().StartRoutine(Note<Routine>(Late(-1, 0))).Stop();
    Frames();
    EXPECT_TRUE(TookOneError("negative"));
}

TEST_F(TaskTest, TheGateLetsOneThroughAtATimeHoweverItsHolderEnds) {
    Pass<Task<>>('a', true);
    RoutineHandle impatient = Host().StartRoutine(Pass<Routine>('x'));
    RoutineHandle stopped = Host().StartRoutine(Pass<Routine>('b'));
    Pass<Task<>>('c');
    Pass<Task<>>('d');
    impatient.Stop();
    ASSERT_TRUE(RunUntil([&] { return trace == "a.b"; }));
    EXPECT_TRUE(TookOneError("inside"));
    stopped.Stop();
    // b was stopped inside, hence no dot after it, and x left the queue without ever entering.
    ASSERT_TRUE(RunUntil([&] { return trace == "a.bc.d"; }));

    TaskLoop::EndAll();
    EXPECT_TRUE(gate.IsFree());
    RunFor(1);
    EXPECT_EQ(trace, "a.bc.d");
}

TEST_F(TaskTest, FilesAreWrittenAndReadInTheOrderOfAsking) {
    Disk::Path file = Disk::SaveFolder() / "photos/one";
    auto missing = BackgroundDisk::Read(file);
    // The long write comes first, so a short one that overtook it would leave the wrong text
    // behind.
    BackgroundDisk::Write(file, std::string(1 << 20, 'x'));
    auto written = BackgroundDisk::Write(file, "last");
    auto read = BackgroundDisk::Read(file);
    BackgroundDisk::Finish();
    Frames();
    EXPECT_EQ(missing.Result(), std::nullopt);
    EXPECT_TRUE(written.Result());
    EXPECT_EQ(read.Result(), "last");
}
