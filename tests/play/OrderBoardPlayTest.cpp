#include "game_economy/board/EntityBoard.h"
#include "play/PlayTest.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"

namespace {

class OrderBoardPlay : public PlayTest {
protected:
    static EntityBoard& Board() { return *PlayerEntities::Current()->GetEntity<EntityBoard>(); }
    static bool IsOpen() { return FindWidget("Board") != nullptr; }
};

TEST_F(OrderBoardPlay, AnOrderIsFilledDrivenAwayAndPaidOnce) {
    Launch(2);
    Play("look order_board\ntap order_board\nwait 1");
    ASSERT_TRUE(IsOpen());
    const double coins = Count("coins"), wheat = Count("wheat");
    const SharedOrder sent = Board().Tasks[0];
    Play("tap Board/send\nwait 1");
    EXPECT_FALSE(IsOpen());
    EXPECT_LT(Count("wheat"), wheat);
    EXPECT_FALSE(Board().IsAvailable());

    Play("tap order_board\nwait 1\ntap Board/close\nwait 1");
    EXPECT_EQ(Count("coins"), coins);
    ASSERT_TRUE(RunUntil([] { return Board().IsAvailable(); }, 60));
    Play("tap order_board\nwait 3");
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(Count("coins"), coins + sent->Rewards[0].Count());
    Play("tap order_board\nwait 1");
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(Count("coins"), coins + sent->Rewards[0].Count());
}

TEST_F(OrderBoardPlay, AFullBarnIsOfferedLargerAndTheOrdersAreStillInReach) {
    Launch(6);
    Board().Rewards = {Item(ItemDatabase::Instance()["brick"], 5000)};
    Play("look order_board\ntap order_board\nwait 1\ntap Dialog/close\nwait 1\ntap Board/send\nwait 1");
    EXPECT_FALSE(Board().IsAvailable() || IsOpen());
}

TEST_F(OrderBoardPlay, ADiscardedOrderIsReplacedForGems) {
    Launch(6);
    Play("look order_board\ntap order_board\nwait 1\ntap Board/cards/Card:2\ntap Board/discard\nwait 1");
    const SharedOrder discarded = Board().Tasks[1];
    ASSERT_TRUE(discarded->IsComplete());
    const double gems = Count("gems");
    Play("tap Board/speedUp\nwait 1");
    EXPECT_LT(Count("gems"), gems);
    EXPECT_NE(Board().Tasks[1], discarded);
    EXPECT_TRUE(IsOpen());
}

}
