#include "PlayTest.h"
#include "core/time/Clocks.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/scene/FrameLoop.h"
#include "engine/system/Clock.h"
#include "entities/producers/EntityProducer.h"
#include "services/notifications/StandInNotifications.h"

namespace {

using RemindersPlay = PlayTest;

// The file is removed after reading, so each call gives only what was noted since the last one,
// and a missing file gives an empty list. The first word of a line is cut off. A line without a
// space stays whole, since npos + 1 wraps round to 0.
std::vector<std::string> TakeNotes() {
    const Disk::Path file = Disk::SaveFolder() / StandInNotifications::FileName;
    const std::string text = Disk::Read(file).value_or("");
    std::filesystem::remove(file);
    std::vector<std::string> lines;
    for (std::string_view line : Split(text, '\n'))
        if (!line.empty()) lines.emplace_back(line.substr(line.find(' ') + 1));
    return lines;
}

// The first two that are scheduled when the player leaves now.
std::vector<std::string> Plan() {
    TakeNotes();
    // The loop stays paused afterwards, so a test that plays on has to resume it itself.
    FrameLoop::Pause(true);
    std::vector<std::string> nextTwo = TakeNotes();
    std::erase_if(nextTwo, [](const std::string& line) { return !line.starts_with("Schedule"); });
    // If fewer were scheduled, empty strings fill the gap, so a caller may always look at the
    // first two.
    nextTwo.resize(2);
    return nextTwo;
}

}

// At nine everything has been ready for long, and one reminder has to do.
TEST_F(RemindersPlay, WhoLeavesAtNightHearsOfHisWorkInTheMorning) {
    Launch(6);
    // Hours count from midnight of the current day: 23.48 is 23:28:48. The later 23.5 is only 72
    // seconds after it.
    auto skipTo = [](double hour) { Skip(Clocks::DateTimeNow().Date().AddHours(hour) - Clocks::DateTimeNow()); };
    skipTo(23.48);
    Tidy();
    Make(The("feed_mill"), "cow_feed");
    const std::string daily = R"( "Farm and Town" "A new day on the farm: see what has grown overnight!")";
    EXPECT_THAT(
        Plan(),
        testing::ElementsAre(
            R"(Schedule 1 "2025-06-17 08:59:59" "Farm and Town" "Fresh goods are ready. Come and collect them!")",
            R"(Schedule 2 "2025-06-17 16:59:59")" + daily));
    FrameLoop::Pause(false);
    EXPECT_THAT(TakeNotes(), testing::ElementsAre("CancelAll"));

    Buy("townhouse", {8, 0, -13});
    skipTo(23.5);
    EXPECT_THAT(Plan(),
                testing::ElementsAre(
                    R"(Schedule 1 "2025-06-17 08:59:59" "Farm and Town" "Townhouse is built. Come and unwrap it!")",
                    R"(Schedule 2 "2025-06-17 16:59:59")" + daily));
}

// During a visit the queues at home stand still, and so what is done already stays in them.
TEST_F(RemindersPlay, WhatIsDoneGivesWayToWhatStillRuns) {
    Launch(6);
    Tidy();
    for (int i = 0; i < 2; ++i) Make(The("feed_mill"), "cow_feed");
    const auto& jobs = The("feed_mill").Jobs()->GetJobs();
    ASSERT_EQ(jobs.size(), 2u);
    // Five seconds past the end of the first job the second still runs, so the first reminder has
    // to carry the second one's time.
    Clock::Skip(double(jobs[0]->endingTime - Clocks::Time() + 5));
    const std::string time = ToText(DateTime::FromTime(jobs[1]->endingTime));
    EXPECT_THAT(Plan()[0], testing::StartsWith(Format(R"(Schedule 1 "{0}")", time)));
}
