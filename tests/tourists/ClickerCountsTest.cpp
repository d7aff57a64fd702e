/*
 * Follows what happens to a group's count of collected clickers: how it is saved, and how it runs
 * down in play, over a restart, with a new level and on a new day. Taps or direct calls to
 * ClickerSavedata raise the count, frames, Restart or Skip move the time, and the tests read what
 * is still outstanding.
 */
#include "ClickersTest.h"

#include "core/time/Clocks.h"
#include "engine/scene/FrameLoop.h"
#include "engine/system/Clock.h"

namespace {

class ClickerCounts : public ClickersTest {
protected:
    // Tops the group up to count and adds nothing when it already owes that many, so it can be
    // called again after some have come back.
    static void Owe(int index, int count) {
        while (Outstanding(index) < count) ClickerSavedata::Current()->AddClick(&Group(index));
    }
    // The time is a reading of the clock and not a duration. Frames of one second may overshoot it
    // by less than a second.
    static void PlayUntil(double time) { Frames(int(std::ceil(time - Clock::Now())), 1); }
};

TEST_F(ClickerCounts, ComeBackOneByOneInPlayAndBringTheirObjects) {
    Start({.temps = Icons(1, R"("CollectCount": 3)") + Icons(2, R"("RestoreSpeed": 0)") +
                    Icons(3, R"("RestoreSpeed": null)"),
           .areas = Spawner(3, InBox(1))});
    EXPECT_EQ(ClickerSavedata::Current()->GetNextTimeAppear(&Group(1)), -1);
    Play(15);
    for (int i = 0; i < 3; ++i) CollectOne(1);
    for (int index : {2, 3}) Owe(index, 5);
    EXPECT_EQ(ClickerSavedata::Current()->GetNextTimeAppear(&Group(1)), 180);

    PlayUntil(65);
    EXPECT_EQ(Outstanding(2) + Outstanding(3), 0) << "without a restore time all are back at the next pass";
    PlayUntil(178);
    EXPECT_EQ(Outstanding(1), 3);
    EXPECT_THAT(Waiting(1), testing::IsEmpty());
    PlayUntil(190);
    EXPECT_EQ(Outstanding(1), 2);
    EXPECT_EQ(Waiting(1).size(), 1u);
    PlayUntil(435);
    EXPECT_EQ(Waiting(1).size(), 3u);
    EXPECT_FALSE(SavedSection("cms").Has("c"));
}

TEST_F(ClickerCounts, ComeBackWhileTheGameIsClosed) {
    Start({.temps = Icons(3) + Icons(5, R"("RestoreSpeed": 10000)") + Icons(6, R"("RestoreSpeed": 0)")});
    Owe(3, 12);
    const JsonObject saved = SavedSection("cms");
    EXPECT_EQ(saved["c"].ToJson(), R"([{"i":3,"c":12}])");
    EXPECT_EQ(saved.Get("t", int64_t(0)), Clocks::DateTimeNow().ToBinary());

    const struct {
        double seconds;
        int left, leftOfSlow;
    } cases[] = {{7 * 60, 9, 11}, {30, 11, 11}, {-600, 11, 11}, {2 * 3600, 0, 11}, {14 * 3600, 0, 11}, {7200, 0, 0}};
    // Every row starts from 12 again. Seven minutes bring three of group 3 back, while 30 seconds
    // or a clock set back still bring one. Two hours appear twice and leave group 5 with 11 and
    // then 0, so the length alone does not decide.
    for (const auto& [seconds, left, leftOfSlow] : cases) {
        for (int index : {3, 5, 6}) Owe(index, 12);
        Restart(seconds);
        EXPECT_EQ(Outstanding(3), left) << seconds;
        EXPECT_EQ(Outstanding(5), leftOfSlow) << seconds;
        EXPECT_EQ(Outstanding(6), 0) << seconds;
    }

    Owe(3, 12);
    FrameLoop::Pause(true);
    Clock::Skip(7 * 60);
    FrameLoop::Pause(false);
    Frames();
    EXPECT_EQ(Outstanding(3), 12) << "in the background none comes";
}

TEST_F(ClickerCounts, AllComeBackWithALevelAndWithTheFirstSaveOfADay) {
    Start({.temps = Icons(1, R"("CollectCount": 1, "RestoreSpeed": 10000)"), .areas = Spawner(1, InBox(1))});
    // CollectOne throws when nothing appears, so each further call also proves that the group's
    // one collect has come back.
    auto useUp = [] {
        CollectOne(1);
        Play(15);
        EXPECT_THAT(Waiting(1), testing::IsEmpty());
    };
    useUp();
    Me().SetLevel(2);
    useUp();
    EXPECT_TRUE(SavedSection("cms").Has("c"));
    Skip(18 * 3600);
    EXPECT_FALSE(SavedSection("cms").Has("c"));
    useUp();
}

TEST_F(ClickerCounts, ADamagedSectionLosesOnlyWhatIsDamaged) {
    Start({.temps = Icons(1) + Icons(2) + Icons(3), .areas = Spawner(5, InBox(2))});
    LoadWith({{"cms", R"({ "c": [7, {}, { "i": 99, "c": 4 }, { "i": 1, "c": 4 }, { "i": 1, "c": 9 },
                                 { "i": 2, "c": 1e30 }, { "i": 3, "c": -1e30 }] })"}});
    EXPECT_EQ(Outstanding(1), 3);
    EXPECT_EQ(Outstanding(3), 0);
    Play(10);
    EXPECT_EQ(Group(2).AvailableCount(), 0);
    EXPECT_THAT(Waiting(2), testing::IsEmpty());

    // An area that was asking all along must not use the frames in which the counts are being read.
    SaveAndReload();
    Play(1);
    EXPECT_THAT(Waiting(2), testing::IsEmpty());
}

}
