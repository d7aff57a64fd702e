#include "play/PlayTest.h"

using QuestPlay = PlayTest;

TEST_F(QuestPlay, AnOfferIsAcceptedAndPaidOnceAlsoIfHeLeavesRightAfter) {
    Launch(5);
    const double coins = Count("coins"), bread = Count("bread");
    Play("tap questGiver/panel\ntap quests/Button\ntap Quest/take");
    const double paid = Count("coins");
    EXPECT_GT(paid, coins);
    EXPECT_LT(Count("bread"), bread);
    LeaveFor(10);
    EXPECT_FALSE(FindWidget("quests/Button:2")) << "only the quest that runs beside it is left";
    EXPECT_EQ(Count("coins"), paid);
}

TEST_F(QuestPlay, TheManorPaysForWhatHeHasAchieved) {
    Launch(7);
    const double coins = Count("coins");
    Play("give wheat 200\nlook manor\ntap manor\ntap Achievements/claim");
    EXPECT_GT(Count("coins"), coins);
}
