/*
 * Orders are sent from boards by touch, and the goods, coins and availability are compared before
 * and after. The board itself is read through its entity, while the window is judged by whether
 * its widget can be found. In the board tests an order passes through the same stages: it is sent,
 * the board is unavailable for a while, and the pay is taken by a touch once it is available
 * again. The landing pad uses the same entity type but pays as soon as the order is sent.
 */
#include "camera/GameCamera.h"
#include "camera/sound/Sound.h"
#include "economy/boosters/VIP.h"
#include "game_economy/board/EntityBoard.h"
#include "game_economy/vehicles/Heli3D.h"
#include "play/PlayTest.h"
#include "services/ads/AdMediation.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "town/vehicles/Vehicle.h"

namespace {

class OrderBoardPlay : public PlayTest {
protected:
    static EntityBoard& Board() { return *PlayerEntities::Current()->GetEntity<EntityBoard>(); }
    static bool IsOpen() { return FindWidget("Board") != nullptr; }
};

TEST_F(OrderBoardPlay, AnOrderIsFilledDrivenAwayAndPaidOnce) {
    Data("settings/VIP.json", R"({
        "Bonuses": [{ "is": "DecorBonusAbility", "name": "pay", "singleDecorPercent": 10, "maxPercent": 50 }],
        "Settings": [{ "BoosterType": "IncreaseBoardReward", "Bonuses": ["pay"] }] })");
    Launch(2);
    VIP::BoosterAddLevel(BoosterType::IncreaseBoardReward);
    Play("look order_board\ntap order_board\nwait 1");
    ASSERT_TRUE(IsOpen());
    const double coins = Count("coins"), wheat = Count("wheat"), pay = std::stod(TextOf("Board/cards/Card:1/label"));
    // The booster adds 10 percent and the card shows a whole number: a reward of 40 is shown as
    // 44.
    EXPECT_EQ(pay, std::nearbyint(Board().Tasks[0]->Rewards[0].Count() * 1.1)) << "with the booster";
    Play("tap Board/send\nwait 1");
    EXPECT_FALSE(IsOpen());
    EXPECT_LT(Count("wheat"), wheat);
    EXPECT_FALSE(Board().IsAvailable());

    // While the order is away the board can be opened and closed, but nothing is paid yet.
    Play("tap order_board\nwait 1\ntap Board/close\nwait 1");
    EXPECT_EQ(Count("coins"), coins);
    ASSERT_TRUE(RunUntil([] { return Board().IsAvailable(); }, 60));
    // The camera is moved elsewhere first, as a jump back to the board couldn't be noticed if it
    // were already there.
    Play("look @-3,-6\nwait 1");
    const Vector3 view = GameCamera::PointCamera();
    Play("tap order_board\nwait 3");
    EXPECT_LT(glm::distance(GameCamera::PointCamera(), view), 0.1f) << "Taking his pay in passing moves nothing";
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(Count("coins"), coins + pay);
    // The tap before this one took the pay, so this one opens the window. The unchanged coins show
    // that the pay isn't given again.
    Play("tap order_board\nwait 1");
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(Count("coins"), coins + pay);
}

TEST_F(OrderBoardPlay, AFullBarnIsOfferedLargerAndTheOrdersAreStillInReach) {
    Launch(6);
    Board().Rewards = {Item(ItemDatabase::Instance()["brick"], 5000)};
    // The dialog about the 5000 bricks comes first and has to be closed before the send button can
    // be tapped.
    Play("look order_board\ntap order_board\nwait 1\ntap Dialog/close\nwait 1\ntap Board/send\nwait 1");
    EXPECT_FALSE(Board().IsAvailable() || IsOpen());
}

TEST_F(OrderBoardPlay, ADiscardedOrderIsReplacedForGems) {
    Launch(6);
    Play("look order_board\ntap order_board\nwait 1\ntap Board/cards/Card:2\ntap Board/discard\nwait 1");
    // Cards count from 1 and tasks from 0, so Card:2 is Tasks[1]. The order is kept to show later
    // that another one has taken its place.
    const SharedOrder discarded = Board().Tasks[1];
    ASSERT_TRUE(discarded->IsComplete());
    const double gems = Count("gems");
    Play("tap Board/speedUp\nwait 1");
    EXPECT_LT(Count("gems"), gems);
    EXPECT_NE(Board().Tasks[1], discarded);
    EXPECT_TRUE(IsOpen());
}

TEST_F(OrderBoardPlay, TheWagonsBagGivesThePayOnce) {
    // The handler below is a template argument and can't capture a local variable, hence the
    // static. It outlives a run of the test, so it is cleared first.
    static std::vector<std::string> sources;
    sources.clear();
    Launch(2);
    Play("look order_board\ntap order_board\nwait 1\ntap Board/send\nwait 1");
    ASSERT_TRUE(RunUntil([] { return Board().IsAvailable(); }, 60));
    PlayerItems::ItemUpdatedEventEndGlobal.Add<+[](Player&, int kind, double, SceneObject* source, DisplayType, bool) {
        if (kind == Item::CoinID()) sources.push_back(source ? source->Name() : "");
    }>();
    Play("tap @-3,-9.8\nwait 5");
    // One entry means one payment, and its name tells that the coins came from the bag.
    EXPECT_THAT(sources, testing::ElementsAre("bag"));
}

TEST_F(OrderBoardPlay, TheHelicopterPaysAtOnceAndIsSilentOnTheGround) {
    AdMediation::Current = nullptr;
    Launch(15);
    // The pad is an EntityBoard too, so it is looked up by its kind and not by its type as Board()
    // does.
    EntityBoard& pad = *dynamic_cast<EntityBoard*>(PlayerEntities::Current()->GetEntity(&Kind("landing_pad")));
    auto& helicopter = *pad.GetViewComponentInChildren<Heli3D>();
    auto isHeard = [] { return !Sound::GetPlayingSoundObjects("helicopter").empty(); };
    const double coins = Count("coins");
    Play("wait 20\nlook landing_pad\ntap landing_pad\nwait 1\ntap Board/send\nwait 2");
    EXPECT_GT(Count("coins"), coins);
    EXPECT_FALSE(pad.IsAvailable());
    EXPECT_EQ(helicopter.Port(), &pad);
    EXPECT_TRUE(RunUntil(isHeard, 5));
    ASSERT_TRUE(RunUntil([&] { return pad.IsAvailable(); }, 60));
    RunFor(2);
    EXPECT_FALSE(isHeard());

    // Called home before its sound has begun, it stays silent.
    helicopter.Send();
    RunFor(1);
    helicopter.SummonInstant();
    // Sixty looks a tenth of a second apart cover six seconds, so a sound that starts late is
    // noticed as well.
    for (int i = 0; i < 60; ++i, RunFor(0.1)) ASSERT_FALSE(isHeard());
}

}
