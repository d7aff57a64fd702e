/*
 * Checks the run of daily rewards: one a day, seven places that lead back to the first, and what
 * an absence, a save, a restart or a visit does to them. The fixture declares two kinds of
 * buildings whose counts differ by day, so the number of pips or figs tells which day was paid. A
 * test starts the map, takes through the chest or its window, and moves time with Skip while the
 * game runs or with Restart while it is closed.
 */
#include "game_steps/achievements/AchievementManager.h"
#include "online/social/SocialManager.h"
#include "side_features/daily/EntityDailyDefault.h"
#include "side_features/daily/EntitySubscribtion.h"
#include "side_features/daily/UIDailyBonus.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"

namespace {

using testing::ElementsAre;
constexpr double Day = 86'400, Hour = 3600;

// A chest with a pip on day 1, two on day 2 and so on, and a club house with as many figs. It is noon.
class Daily : public MapObjectTest {
protected:
    Daily() {
        ItemKind("pip");
        ItemKind("fig");
        // The club's text closes the quote after its behaviour and adds a member of its own, so
        // both kinds fit one template.
        for (auto [kind, behaviour, item] : {std::tuple("chest", "EntityDailyDefault", "pip"),
                                             {"club", R"(EntitySubscribtion", "isClickable": "true)", "fig"}}) {
            std::string days;
            for (int day = 1; day <= 7; ++day)
                days += Format(R"({ "item": "{0}", "count": "{1} + 100 * F" },)", item, day);
            EntityKind(kind, Format(R"({ "behaviour": { "is": "{0}", "bonusList": [{1}] }, "prefab": "village/well",
                "components": { "MAP": { "Size": [1, 1, 1] } } })",
                                    behaviour, days));
        }
    }

    void Start() {
        StartOnMap(R"({ "use": "world/EntityWindows" },)" + TestInterface::Alone(R"({ "use": "windows/DailyBonus" })",
                                                                                 "",
                                                                                 R"({ "use": "ui/FloatingMessage" })"));
        Create("chest");
    }
    static EntityDaily& Chest() { return Find<EntityDaily>("chest"); }
    static UIDailyBonus& Window() { return *UIDailyBonus::Instance(); }
    // What taking a day's reward brings.
    static double Take() {
        const double before = Count("pip");
        Chest().DoCollect();
        return Count("pip") - before;
    }
};

}

TEST_F(Daily, EightDaysGiveSevenRewardsAndThenTheFirstAgain) {
    for (bool savesAtOnce : {false, true}) {
        SCOPED_TRACE(savesAtOnce);
        // The second pass goes on with the same player, whose last take was day 1 of a new round.
        // Without the long absence it would begin with 2.
        if (!savesAtOnce) Start();
        else Restart(20 * Day);
        std::vector<double> rewards;
        for (int day = 0; day < 8; ++day) {
            rewards.push_back(Take());
            EXPECT_EQ(Take(), 0) << "once a day";
            if (savesAtOnce) Me().Save();
            EXPECT_EQ(Take(), 0) << "also when it was the first save of that day";
            Restart(Day);
        }
        EXPECT_THAT(rewards, ElementsAre(1, 2, 3, 4, 5, 6, 7, 1));
    }
}

TEST_F(Daily, AMissedDayKeepsThePlaceAndAWeekStartsOver) {
    Start();
    Take();
    Restart(Day);
    EXPECT_EQ(Take(), 2);
    // Four days pass between takes here and again before the last one, but here a session on the
    // third day splits them, and the run goes on with 3.
    Restart(3 * Day);
    Restart(Day);
    EXPECT_EQ(Take(), 3);
    Restart(4 * Day);
    EXPECT_EQ(Take(), 1);
}

TEST_F(Daily, TheDayTurnsAtFiveInTheMorningWhileTheGameRuns) {
    Start();
    Take();
    Me().Save();
    // From noon, 16 hours lead to four in the morning, still the old day, and two more to six,
    // past the turn.
    Skip(16 * Hour);
    Me().Save();
    EXPECT_TRUE(Chest().IsCollected());
    Skip(2 * Hour);
    Me().Save();
    EXPECT_FALSE(Chest().IsCollected());
    // The save that follows the turn must already hold the new state, so nothing in the section
    // may carry this flag as true.
    EXPECT_EQ(SavedSection("en").ToJson().find(R"("cl":true)"), std::string::npos);
    EXPECT_EQ(Take(), 2);
    Me().Save();
    EXPECT_EQ(Take(), 0);
}

TEST_F(Daily, FriendsAddToItAndAListThatBecameShorterStartsOver) {
    Start();
    // Place 70 lies beyond the seven entries, so the first is paid: 1 + 100 * 2 friends = 201.
    Chest().BonusPosition = 70;
    for (int i = 0; i < 2; ++i) SocialManager::friends.push_back(Make<SocialData>());
    EXPECT_EQ(Take(), 201);
    EXPECT_EQ(Chest().BonusPosition, 0);
}

TEST_F(Daily, ItsWindowOpensByItselfAndClosingItTakesTheReward) {
    Start();
    ASSERT_TRUE(RunUntil([] { return Window().IsOpened(); }, 6));
    TestInterface::Settle();
    EXPECT_EQ(TextOf("DailyBonus/days/count"), "1");
    TapWidget("DailyBonus/close");
    EXPECT_EQ(Count("pip"), 1);
    Restart();
    RunFor(6);
    EXPECT_FALSE(Window().IsOpened());

    Me().Save();
    Restart(Day);
    // The profile visited is the player's own, a day later, so at home its reward would be due.
    VisitFriend(Player::GetLastLoadedProfile());
    RunFor(6);
    EXPECT_FALSE(Window().IsOpened()) << "a friend's";
    EXPECT_EQ(Take(), 0);
}

TEST_F(Daily, TheClubHasARunOfItsOwn) {
    Start();
    Take();
    EntityBase& club = Create("club", {4, 0, 4});
    MapOf(club).OnObjectSelect();
    ASSERT_TRUE(Window().IsOpened());
    EXPECT_EQ(Window().Mode(), UIDailyBonus::DailyModes::Subscribe);
    Window().CloseNow();
    EXPECT_EQ(Count("fig"), 1);
    EXPECT_EQ(Count("pip"), 1);
}

TEST_F(Daily, HowFarTheRunHasComeCountsForAnAchievementAlsoWithoutARestart) {
    Data("templates/sections/AchievementManager.json",
         R"({ "achievementManager": { "achivements": [{ "actionType": "DayCount", "levels": [{ "goal": 2 }] }] } })");
    Start();
    std::vector<int> progress;
    for (int day = 0; day < 8; ++day) {
        Take();
        if (day % 2) Restart(Day);
        else Skip(Day), Me().Save();
        // The place moves on with the day, so the seventh take leads back to 0 and the eighth to
        // 1. The progress keeps the highest place, 6, and isn't held back by the goal of 2.
        progress.push_back(AchievementManager::Instance()->Achivements().at(0)->progress);
    }
    EXPECT_THAT(progress, ElementsAre(1, 2, 3, 4, 5, 6, 6, 6));
}
