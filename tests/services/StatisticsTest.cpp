#include "services/statistics/Statistics.h"

#include "support/GameTest.h"

namespace {

std::vector<std::string> heard;

void Fail() { throw std::runtime_error("offline"); }
void Hear(std::string_view name, int level, std::span<const std::string> data) {
    heard.push_back(Format("{0} {1}", name, level));
    heard.insert(heard.end(), data.begin(), data.end());
}

using StatisticsEvents = GameTest;

TEST_F(StatisticsEvents, ReachEveryListenerAndNeverFailTheSender) {
    Statistics::OnEvent.Add<&Fail>();
    Statistics::OnEvent.Add<&Hear>();
    Statistics::SetPlayerLevel(4);
    Statistics::SetEvent(StatEvent::UP_BOUGHT, "bakery_1");
    Statistics::SetEvent(StatEvent::PRELOAD);
    Statistics::SetEvent(StatEvent::AD, {"speedup", "test"});
    Statistics::SetEvent("");
    EXPECT_THAT(heard, testing::ElementsAre("UP_BOUGHT 4", "bakery_1", "PRELOAD_STARTED 4", "AD 4", "speedup", "test"));
    EXPECT_EQ(TakeErrors().size(), 3u);
}

}
