#include "core/time/Clocks.h"
#include "play/PlayTest.h"
#include "play/simulated/Report.h"
#include "play/simulated/SimulatedPlayer.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "services/ads/AdMediation.h"

#include <fstream>

namespace {

using Names = std::set<std::string>;
using testing::IsEmpty;
using testing::IsSupersetOf;

constexpr int LastLevel = 20;

Names paid;
void NotePaid(QuestData& quest, const ItemList&) { paid.insert(quest.Name()); }

// All quests are played to their end, on farms that didn't grow up with them.
class SlowQuestsOfLevel : public PlayTest, public testing::WithParamInterface<int> {
protected:
    // Those that a player of that level has before him.
    static Names Open(int level) {
        Names open;
        for (const QuestList* line : QuestManager::Current()->AllQuests())
            for (const QuestData* quest : line->Quests())
                if (quest->Level <= level && !line->IsComplete(quest)) open.insert(quest->Name());
        return open;
    }

    // He leaves every quarter of an hour, and has so many hours.
    void PlayAll(int level, double hours) {
        constexpr int quarter = 900;
        AdMediation::Current = nullptr;
        QuestManager::OnQuestClaimed.AddOnce<&NotePaid>();
        SimulatedPlayer player({});
        const int64_t end = Clocks::Time() + int64_t(hours * 3600);
        while (!Open(level).empty() && Clocks::Time() < end) {
            const int64_t leaves = Clocks::Time() + quarter;
            if (!player.PlayUntil([&] { return Open(level).empty() || Clocks::Time() >= leaves; })) break;
            LeaveFor(10);
        }
        EXPECT_THAT(Open(level), IsEmpty());
    }
};

TEST_P(SlowQuestsOfLevel, EndWithTheirRewardsOnAFarmOfTheirLevel) {
    Launch(GetParam());
    const Names quests = Open(GetParam());
    PlayAll(GetParam(), 16);
    EXPECT_THAT(paid, IsSupersetOf(quests)) << "one was passed over, or paid nothing";
}

// Also for somebody who has left nothing undone. The table of each run is left in the build folder.
TEST_P(SlowQuestsOfLevel, LeadOnToTheNextLevel) {
    if (GetParam() == LastLevel) return;
    Launch(GetParam());
    AdMediation::Current = nullptr;
    SimulatedPlayer player({});
    player.PlayTo(GetParam() + 1);
    std::ofstream(Format("build/pace_from_level_{0}.txt", GetParam())) << Simulated::Report(player.GetDiary());
    ASSERT_GT(Level(), GetParam());
    EXPECT_LT(player.GetDiary().Levels().back().Aimless, 60);
}

INSTANTIATE_TEST_SUITE_P(Slow, SlowQuestsOfLevel, testing::Range(1, LastLevel + 1));

}
