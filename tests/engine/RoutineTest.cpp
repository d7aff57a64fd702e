/*
 * Checks when routines started on a component go on, what ends them and how they nest. Each
 * routine adds letters to said as it passes its waits, so the finished string shows the order.
 * Most run on host through StartRoutine and are moved along by Frames() or RunFor(); the last test
 * steps one by hand.
 */
#include "engine/system/Clock.h"
#include "support/GameTest.h"

namespace {

struct RoutineTest : GameTest {
    Routine Say(Wait wait, std::string word) {
        co_await wait;
        said += word;
    }
    Routine Interrupted(std::function<void()> interrupt) {
        // Adds its "." when the routine's frame goes away, whether that ran to its end or was
        // stopped at a wait.
        Finally tidy([&] { said += "."; });
        co_await NextFrame();
        interrupt();
        said += "a";
        co_await NextFrame();
        said += "b";
    }
    static Routine Fail() {
        co_await NextFrame();
        throw std::runtime_error("oops");
    }
    static Routine Nothing() { co_return; }
    Routine Outer() {
        // These have to finish without a frame passing, since the test finds "a" right after the
        // start. Resuming that went one call deeper each time would use up the stack.
        for (int i = 0; i < 200'000; ++i) co_await Nothing();
        said += "a";
        co_await Say(Seconds(1), "b");
        co_await Fail();
        said += "c";
    }
    Routine After(RoutineHandle other) {
        co_await other;
        said += "!";
    }
    static Component& NewHost() { return SceneObject::Create("host").AddComponent<Component>(); }

    std::string said;
    Component& host = NewHost();
};

}

TEST_F(RoutineTest, WaitsEndInTheFramesOrderAndThenInTheirOwn) {
    host.StartRoutine(Say(EndOfFrame(), "4"));
    host.StartRoutine(Say(Seconds(0), "2"));
    RoutineHandle slow = host.StartRoutine(Say(Seconds(0.5), "5"));
    host.StartRoutine(After(slow));
    host.StartRoutine(Say(NextFrame(), "3"));
    host.StartRoutine(Say(NextPhysicsStep(), "1"));
    // The routines are started out of order on purpose. One frame brings them in the order physics
    // step, elapsed seconds, next frame, end of frame.
    Frames(1, 0.1);
    EXPECT_EQ(said, "1234");
    // Four frames make 0.4 of the 0.5 seconds. The fifth ends the wait, and the routine waiting
    // for slow goes on in that same frame.
    Frames(3, 0.1);
    EXPECT_TRUE(slow);
    Frames(1, 0.1);
    EXPECT_EQ(said, "12345!");
    EXPECT_FALSE(slow);
}

TEST_F(RoutineTest, OnlyRealSecondsPassWhileTimeStandsStill) {
    Clock::SetScale(0);
    host.StartRoutine(Say(Seconds(0.1), "game"));
    host.StartRoutine(Say(RealSeconds(0.1), "real"));
    RunFor(1);
    EXPECT_EQ(said, "real");
}

TEST_F(RoutineTest, EndedFromInsideItRunsToItsNextWaitAndTidiesUp) {
    RoutineHandle slot;
    // A running routine can't be cut off in the middle, so "a" is still said and the stop takes
    // hold at the next wait. Disabling only the component stops nothing, hence "ab.".
    const std::pair<std::function<void(Component&)>, const char*> cases[] = {
        {[&](Component&) { slot.Stop(); }, "a."},
        {[](Component& c) { c.StopAllRoutines(); }, "a."},
        {[](Component& c) { c.GetObject().SetActive(false); }, "a."},
        {[](Component& c) { DestroyNow(&c.GetObject()); }, "a."},
        {[](Component& c) { c.SetEnabled(false); }, "ab."},
    };
    for (auto& [interrupt, expected] : cases) {
        Component& own = NewHost();
        own.StartRoutine(slot, Interrupted([&] { interrupt(own); }));
        Frames(3);
        EXPECT_EQ(std::exchange(said, {}), expected);
        EXPECT_FALSE(slot);
    }
}

TEST_F(RoutineTest, ASlotHoldsOneRoutineAndAHiddenObjectStartsNone) {
    RoutineHandle slot;
    host.StartRoutine(slot, Interrupted([] {}));
    // Starting into a slot that is taken ends its routine at once: "." appears before a frame has
    // passed, and without "a".
    host.StartRoutine(slot, Say(NextFrame(), "new"));
    EXPECT_EQ(said, ".");
    Frames(2);
    EXPECT_EQ(said, ".new");

    host.GetObject().SetActive(false);
    // Outer would say "a" at once, so the unchanged text shows that not even its first part ran.
    EXPECT_FALSE(host.StartRoutine(Outer()));
    EXPECT_EQ(said, ".new");
}

TEST_F(RoutineTest, NestedOnesBeginAtOnceAndTheirFailureEndsTheOuterOne) {
    RoutineHandle handle = host.StartRoutine(Outer());
    EXPECT_EQ(said, "a");
    RunFor(2);
    // The exception from Fail passes through the co_await into Outer, so "c" is never reached, and
    // it is logged once.
    EXPECT_EQ(said, "ab");
    EXPECT_FALSE(handle);
    EXPECT_TRUE(TookOneError("oops"));
}

TEST_F(RoutineTest, CanBeSteppedByHand) {
    Routine routine = Say(Seconds(3), "done");
    // The first step runs up to the wait. The second goes on without asking whether the 3 seconds
    // have passed; that is the caller's business.
    EXPECT_TRUE(routine.Step());
    EXPECT_EQ(routine.Waiting().seconds, 3);
    EXPECT_FALSE(routine.Step());
    EXPECT_EQ(said, "done");
}
