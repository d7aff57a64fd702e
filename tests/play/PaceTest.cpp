/*
 * A simulated player works his way up to level 20, and his diary is held against a plan of playing
 * times. Play runs the levels one by one, writes the report after each and then compares the times
 * and the end of the story. The tests differ in the habits they give the player. The first one
 * goes on to read the diary for idle times, unused features, items without a source or a use, and
 * the pay of the games.
 */
#include "play/PlayTest.h"
#include "play/simulated/Report.h"
#include "play/simulated/SimulatedPlayer.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "services/ads/AdMediation.h"
#include "state/items/ItemDatabase.h"

#include <fstream>

namespace {

constexpr double Minute = 60, Hour = 3600;
constexpr int LastLevel = 20;

// Its Play hides the inherited one that takes a touch script.
class SlowPace : public PlayTest {
protected:
    // The table of each run is left in the build folder, also while he still plays.
    void Play(SimulatedPlayer& player, std::string_view name) {
        Launch();
        AdMediation::Current = nullptr;
        for (int level = 2; level <= LastLevel; ++level) {
            player.PlayTo(level);
            // The stream is a temporary, so the file is written anew and closed within this
            // statement. It is complete up to this level even if the next line ends the run.
            std::ofstream(Format("build/pace_{0}.txt", name)) << Simulated::Report(player.GetDiary());
            ASSERT_GE(Level(), level) << "He is stuck";
        }
        // The plan's figures. He is somewhat early: he plays no lessons, and looks at nothing for its beauty.
        const std::pair<int, double> plan[] = {{2, 2}, {4, 10}, {5, 15}, {8, 60}, {12, 180}, {20, 720}};
        for (const auto& [level, minutes] : plan) {
            // The diary's first entry is for level 2, so level 4 is found at index 2. Seconds
            // become minutes here.
            const double taken = player.GetDiary().Levels()[size_t(level - 2)].Played / Minute;
            // A plan of 60 minutes allows more than 43 and less than 69. For level 2 the lower
            // bound is -0.5, so only the upper one of 2.3 minutes counts.
            EXPECT_TRUE(taken > 0.75 * minutes - 2 && taken < 1.15 * minutes)
                << "Level " << level << " after " << taken;
        }
        ExpectTheStoryToEndInTime(player.GetDiary());
    }

    static void ExpectTheStoryToEndInTime(const Simulated::Diary& diary) {
        const QuestDatabase& quests = QuestDatabase::Instance();
        EXPECT_TRUE(QuestManager::Current()->IsComplete(quests["harvest_feast"])) << "The last level came before it";
        // Quests outside the two named lines are passed over. The limit for the others is 9000
        // seconds each.
        for (const QuestList* line : QuestManager::Current()->AllQuests())
            for (const Simulated::Diary::QuestReport& quest : diary.Quests())
                if ((line->Key == "story" || line->Key == "feast") && line->Contains(quests[quest.Name]))
                    EXPECT_LT(quest.Seconds, 2.5 * Hour) << quest.Name << " holds up its line";
    }
};

}

TEST_F(SlowPace, AThoughtfulPlayerUsesEverythingAndIsNeverWithoutAThingToDo) {
    SimulatedPlayer player({});
    Play(player, "thoughtful");
    // A fatal failure in Play returns from Play alone, so without this line the test would go on
    // with an unfinished diary.
    if (HasFatalFailure()) return;

    const Simulated::Diary& diary = player.GetDiary();
    for (const Simulated::Diary::LevelReport& level : diary.Levels()) {
        // The longest pause allowed is 300 seconds up to level 8 and 900 seconds above it.
        EXPECT_LT(level.LongestIdle, level.Level <= 8 ? 5 * Minute : 15 * Minute) << "Before level " << level.Level;
        EXPECT_LT(level.Aimless, 5 * Minute) << "No quest before level " << level.Level;
    }

    for (const char* feature : {"achievements",
                                "boxes of the delivery yard",
                                "clear the land",
                                "daily chest",
                                "decorate rooms",
                                "dig in the mine",
                                "hurry with magic",
                                "lay roads",
                                "orders by helicopter",
                                "orders of the board",
                                "orders of the sky post",
                                "pick from fruit plants",
                                "presents under the tree",
                                "sell at the market",
                                "sell in shops",
                                "serve people in town",
                                "serve tourists",
                                "tap collectables",
                                "the pet's presents",
                                "tourists' presents",
                                "wheel of fortune"})
        EXPECT_TRUE(diary.Deeds().contains(feature)) << feature;
    for (const ItemData* kind : ItemDatabase::Instance()) {
        // Gems are for who hasn't the time, and chance may keep what is rare from him.
        if (kind->id == Item::GemID() || kind->Rarity > 0) continue;
        EXPECT_TRUE(diary.ItemsGained().contains(kind->Name())) << "No source of " << kind->Name();
        EXPECT_TRUE(diary.ItemsUsed().contains(kind->Name())) << "No use of " << kind->Name();
    }
    // Coins per second: 600 coins in 120 seconds are 5. A deed that is missing from the diary
    // makes at() throw.
    auto pay = [&](const char* deed) { return diary.Deeds().at(deed).Coins / diary.Deeds().at(deed).Seconds; };
    for (const char* game : {"dig in the mine", "sell at the market", "tap collectables", "wheel of fortune"})
        EXPECT_LT(pay(game), pay("serve people in town")) << game;
}

TEST_F(SlowPace, FiveMinutesEveryThreeHoursLeadAsFar) {
    // He plays for 300 seconds at a time in a rhythm of 10800 seconds, and is held to the same
    // plan.
    SimulatedPlayer player({5 * Minute, 3 * Hour});
    Play(player, "in_passing");
}
