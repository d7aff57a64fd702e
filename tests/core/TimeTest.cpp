/*
 * Checks the game's clocks, its dates and the calls that Delay puts off. Time is moved by hand:
 * RunFor lets the game run for some seconds, while Skip makes the clock jump. In the Deferred
 * tests each callback appends a mark to notes, so the string shows which calls ran and in what
 * order, and a Gate holds elements back until it is opened.
 */
#include "core/platform/GCF.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/system/Clock.h"
#include "support/GameTest.h"

namespace {

struct Gate : Delay::Condition {
    // Throws when broken, to stand for a condition that fails while it is being checked.
    bool IsValid() const override { return broken ? throw std::runtime_error("stuck") : open; }
    void Subscribe() override { ++subscriptions; }
    void Unsubscribe() override { --subscriptions; }
    // open is set first, so that a check set off by the notification already finds the condition
    // valid.
    void Open() { open = true, CallConditionModified(); }

    bool open = false, broken = false;
    int subscriptions = 0;
};

struct Counter : Object {
    void Count() { ++count; }
    int count = 0;
};

class Deferred : public GameTest {
protected:
    // Delay takes timed and queued calls only once the engine runs.
    Deferred() { StartEngine(); }
    Callback<> Note(char mark) {
        return Callback<>([this, mark] { notes += mark; });
    }

    std::string notes;
    std::shared_ptr<Gate> gate = std::make_shared<Gate>();
    Delay::Conditions behindGate{gate};
};

}

using GameClock = GameTest;

TEST_F(GameClock, CountsLocalSecondsAndTicksOnceForEachChange) {
    Clock::SetManual(StartTime, 3 * 3600);
    EXPECT_EQ(Clocks::Time(), 0);
    StartEngine();
    // 62'135'596'800 seconds lie between the start of year 1 and 1970. Time adds the zone's three
    // hours to that, UnixTime does not.
    EXPECT_EQ(Clocks::Time(), 62'135'596'800 + int64_t(StartTime) + 3 * 3600);
    EXPECT_EQ(Clocks::UnixTime(), StartTime);
    EXPECT_EQ(ToText(Clocks::DateTimeNow()), "2025-06-16 15:00:00");

    Counter ticks;
    Clocks::OnTick.Add<&Counter::Count>(&ticks);
    RunFor(2.5);
    EXPECT_EQ(ticks.count, 2);
    // A jump counts as one change however far it goes, forwards or backwards: 2 ticks plus 2 jumps
    // make 4.
    Skip(100);
    Skip(-50);
    EXPECT_EQ(ticks.count, 4);
    EXPECT_EQ(AllocationsIn([] { RunFor(1.5); }), 0u);
}

TEST_F(GameClock, DatesSurviveASaveInAnyZone) {
    Clock::SetManual(StartTime, 2 * 3600);
    DateTime date(2024, 2, 29, 1, 30, 15);
    // 01:30:15 in a zone two hours ahead is 23:30:15 UTC on the day before.
    int64_t utcTicks = DateTime(2024, 2, 28, 23, 30, 15).Ticks();
    // A saved local date holds UTC ticks with the top bit set, which is what adding INT64_MIN
    // does.
    EXPECT_EQ(date.ToBinary(), INT64_MIN + utcTicks);
    EXPECT_EQ(DateTime::FromBinary(date.ToBinary()), date);
    // Bit 62 marks UTC ticks, which are converted to local time; ticks without either mark are
    // taken as they stand.
    EXPECT_EQ(DateTime::FromBinary(utcTicks | 1ll << 62), date);
    EXPECT_EQ(DateTime::FromBinary(date.Ticks()), date);
    EXPECT_EQ(DateTime::FromBinary(DateTime().ToBinary()), DateTime());
    // This shift leaves both marks clear and far too many ticks, which are held at the last year.
    EXPECT_EQ(DateTime::FromBinary(INT64_MAX >> 1).Year(), 9999);
    EXPECT_EQ(Clocks::ToTime(DateTime(1970, 1, 1)), 62'135'596'800);
    // Month 13 runs over into January 2025, one hour after 23:00 on 31 December.
    EXPECT_EQ(DateTime(2024, 13, 1) - DateTime(2024, 12, 31, 23), 3600);
}

TEST_F(GameClock, KnowsWhereADayBeganAndWhichHourComesNext) {
    // The day begins at 5:00, so a second earlier still belongs to the day before.
    EXPECT_EQ(Clocks::LastMark(DateTime(2025, 3, 1, 4, 59, 59)), DateTime(2025, 2, 28, 5));
    EXPECT_EQ(Clocks::LastMark(DateTime(2025, 3, 1, 5)), DateTime(2025, 3, 1, 5));
    // It is noon, and 12 itself does not count as coming next. When no later hour is left today,
    // the earliest one of tomorrow is taken, 8 in the next line.
    EXPECT_EQ(Clocks::GetClosestHour(std::array{20, 12, 14, 3}), 14);
    EXPECT_EQ(Clocks::GetClosestHour(std::array{12, 8, 10}), 8);
    EXPECT_EQ(Clocks::GetClosestHour({}), 5);
}

TEST_F(GameClock, WritesShortDurations) {
    // Below an hour the text is minutes and seconds, from there on hours and minutes: 3900 is
    // 1:05. Hours do not wrap at 24, and fractions are cut.
    for (auto [seconds, text] :
         {std::pair{-3., "00:00"}, {249.9, "04:09"}, {3599, "59:59"}, {3900, "1:05"}, {26 * 3600, "26:00"}})
        EXPECT_EQ(Clocks::SecToTimeWithoutLetters(seconds), text);
}

TEST_F(GameTest, BeforeTheServiceOnlyPostedCallsAreKept) {
    int calls = 0;
    Callback<> count([&] { ++calls; });
    // Only this posted call survives until the service starts; the timed and the queued one are
    // dropped, so the count ends at 1.
    Delay::Call(count);
    Delay::CallIn(count, 0);
    Delay::CallInQueueLate(count, nullptr, 1);
    EXPECT_TRUE(TookOneError("Delay not loaded Yet"));
    EXPECT_TRUE(Delay::CheckQueueValid(Delay::Conditions()));
    StartGame("{}");
    RunFor(2);
    EXPECT_EQ(calls, 1);
}

TEST_F(Deferred, PostedCallsRunNewestFirstAndEachOnItsOwn) {
    Owned<Counter> gone = Make<Counter>();
    Delay::Call(Note('a'));
    Delay::Call(Callback<>([] { throw std::runtime_error("failed"); }));
    Delay::Call(Callback<>([&] { Delay::Call(Note('c')); }));
    Delay::Call({gone, [&] { notes += '!'; }});
    Delay::Call(nullptr);
    Delay::Call(Note('b'));
    gone.Reset();
    // The newest goes first: b, then nothing for the destroyed owner, then the one that posts c,
    // then the one that throws, then a. A call posted during this round waits for the next frame.
    Frames();
    EXPECT_EQ(notes, "ba");
    EXPECT_TRUE(TookOneError("failed"));
    Frames();
    EXPECT_EQ(notes, "bac");
}

TEST_F(Deferred, TimedCallsOutliveScenesAndMayComeFromOtherThreads) {
    // The join makes sure that this call is registered before the next one. Still, a runs first
    // because it is due at 0.5 seconds and b at 1.
    std::thread([&] { Delay::CallIn(Note('b'), 1); }).join();
    Delay::CallIn(Note('a'), 0.5f);
    StartGame("{}");
    RunFor(0.45);
    EXPECT_EQ(notes, "");
    RunFor(0.7);
    EXPECT_EQ(notes, "ab");
}

TEST_F(Deferred, WhatOneCheckReleasesRunsHighestPriorityLast) {
    Delay::Condition::Defaults = behindGate;
    Delay::CallInQueue(Note('a'));
    Delay::CallInQueue(Note('H'), Delay::Priority::High);
    Delay::CallInQueue(Note('l'), Delay::Priority::Low);
    Delay::CallInQueue(Note('b'));
    // Explicitly empty conditions override the defaults, so this one does not wait for the gate.
    Delay::CallInQueue(Note('-'), Delay::Conditions());
    RunFor(1);
    EXPECT_EQ(notes, "-");
    // Four elements wait at the same gate but share one subscription.
    EXPECT_EQ(gate->subscriptions, 1);
    gate->Open();
    RunFor(0.1);
    // Low goes first and High last; between them the newer b precedes a.
    EXPECT_EQ(notes, "-lbaH");
    EXPECT_EQ(gate->subscriptions, 0);
}

TEST_F(Deferred, AnOwnerHasOneElementAndMayQueueAgainFromIt) {
    Counter owner;
    Delay::Owner named("named");
    Delay::CallInQueue(&owner, Note('a'));
    // Replaces the element of the same owner, so a is never noted. When it runs, it can already
    // queue b under that owner, which then waits at the gate.
    Delay::CallInQueue(&owner, Callback<>([&] { Delay::CallInQueue(&owner, Note('b'), behindGate); }));
    Delay::CallInQueue(named, Note('c'));
    EXPECT_TRUE(Delay::RemoveQueue(named));
    EXPECT_FALSE(Delay::RemoveQueue(named));
    RunFor(1);
    EXPECT_TRUE(Delay::IsQueued(&owner));
    gate->Open();
    RunFor(0.1);
    EXPECT_EQ(notes, "b");
    EXPECT_FALSE(Delay::IsQueued(&owner));
}

TEST_F(Deferred, ATimeReplacesTheDefaultConditionsAndAddsToGivenOnes) {
    Delay::Condition::Defaults = behindGate;
    Delay::CallInQueueLate(Note('a'), nullptr, 5);
    // The time may also be a point on the clock instead of a number of seconds to wait.
    Delay::CallInQueueLate(Note('b'), nullptr, Clocks::Time() + 10);
    Delay::CallInQueueLate(Note('c'), nullptr, 1, Delay::Condition::Defaults);
    // A time of 0 counts as none, so the default gate still applies and d comes only after it
    // opens.
    Delay::CallInQueueLate(Note('d'), nullptr, 0);
    RunFor(4.9);
    EXPECT_EQ(notes, "");
    RunFor(0.3);
    EXPECT_EQ(notes, "a");
    // The jump carries the clock past the moment b waits for.
    Skip(60);
    RunFor(0.1);
    EXPECT_EQ(notes, "ab");
    gate->Open();
    RunFor(0.1);
    EXPECT_EQ(notes, "abdc");
}

TEST_F(Deferred, AClockSetBackProlongsNoWaitOfSomeSeconds) {
    Delay::CallInQueueLate(Note('a'), nullptr, 5);
    Delay::CallInQueueLate(Note('b'), nullptr, Clocks::Time() + 5);
    // a waits for elapsed seconds and is not disturbed, while b waits for a moment that is now
    // more than an hour away.
    Skip(-3600);
    RunFor(5.2);
    EXPECT_EQ(notes, "a");
}

TEST_F(Deferred, AConditionThatThrowsHoldsUpOnlyItsOwnElement) {
    gate->broken = true;
    Delay::CallInQueue(Note('a'), behindGate);
    Delay::CallInQueue(Note('b'));
    RunFor(0.1);
    EXPECT_EQ(notes, "b");
    EXPECT_TRUE(TookOneError("stuck"));
}

TEST_F(Deferred, CollectingMemoryIsThrottled) {
    Counter collections;
    GCF::OnCollect.Add<&Counter::Count>(&collections);
    auto collectTwiceAfter = [&](double seconds) {
        RunFor(seconds);
        GCF::Collect();
        GCF::Collect();
        return collections.count;
    };
    EXPECT_EQ(collectTwiceAfter(0), 1);
    EXPECT_EQ(collectTwiceAfter(1.2), 1);
    // The requests refused at 1.2 seconds are not lost: the collection follows by itself once the
    // pause is over.
    RunFor(1.1);
    EXPECT_EQ(collections.count, 2);
    EXPECT_EQ(collectTwiceAfter(2), 3);
}
