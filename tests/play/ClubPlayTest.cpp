/*
 * Opens the club's window from the main display, then builds the club house and collects its daily
 * gift. Progress is read from the open windows and the coins.
 */
#include "play/PlayTest.h"
#include "state/entities/PlayerEntities.h"
#include "support/TestInterface.h"

namespace {

using testing::ElementsAre;
using ClubPlay = PlayTest;

}

TEST_F(ClubPlay, TheBadgeTellsOfTheClubAndItsHouseGivesOneGiftADay) {
    Launch(10);
    Play("tap MainDisplay/club\nwait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UISubscribe"));
    EXPECT_EQ(WidgetAt("Club/bonuses").Children().size(), 2u);
    Play("tap Club/bonuses/info\nwait 0.5");
    EXPECT_TRUE(FindWidget("ItemHint")->IsActiveInScene());
    Play("tap Club/close\nwait 1");

    Buy("club_house", {8, 0, -13});
    Play("skip 700\nwait 2\ntap club_house\ntap Dialog/buttons\nwait 4");
    const double coins = Count("coins");
    // Both rounds compare with the same number, so the first tap has to bring 210 coins and the
    // second, on the same day, nothing.
    for (int tap = 0; tap < 2; ++tap) {
        Play("look club_house\ntap club_house\nwait 1");
        EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIDailyBonus"));
        Play("tap DailyBonus/close\nwait 1");
        EXPECT_EQ(Count("coins"), coins + 210);
    }
}
