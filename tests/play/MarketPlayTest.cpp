/*
 * Plays the market by taps and reads the outcome from the coins, the goods and the trader's own
 * lists. One test buys, requests and sells, the other follows the van that is away while goods are
 * on sale. Market() looks the trader up at each call, so nothing found before LeaveFor is used
 * after it.
 */
#include "game_economy/trader/EntityTrader.h"
#include "play/PlayTest.h"
#include "state/entities/PlayerEntities.h"
#include "town/vehicles/Vehicle.h"

namespace {

class MarketPlay : public PlayTest {
protected:
    static EntityTrader& Market() { return *PlayerEntities::Current()->GetEntity<EntityTrader>(); }
};

TEST_F(MarketPlay, HeRepairsItBuysAsksForAnItemAndSellsOverARestart) {
    Launch(5);
    Play(
        "look market\ntap market\ntap Dialog/buttons\nwait 1\nskip 31\nwait 1\ntap market\nwait 5\ntap market\nwait 2");
    // Read only now, so that the cost of the repair stays out of the sums below.
    double coins = Count("coins");
    const EntityTrader::ItemFlagged offer = Market().Items()[0];
    const double held = Count(offer.Name());
    Play("tap Fair/Row:1\nwait 1");
    EXPECT_EQ(Count(offer.Name()), held + offer.Count());
    // The subtraction also moves the baseline on: with 500 coins and a price of 40 it becomes 460,
    // and the request below then expects 410.
    EXPECT_EQ(Count("coins"), coins -= offer.PriceItem().Count());

    Play("tap Fair/request\nwait 1\ntap Storage/cheese\ntap Storage/send\nwait 2\ntap Fair/action\nwait 2");
    EXPECT_EQ(Count("coins"), coins -= 50);
    EXPECT_EQ(Market().Items()[0].Name(), "cheese");

    Play("tap Fair/selling\nwait 1\ntap Fair/Row:1\nwait 1\ntap Storage/bread\ntap Storage/max\ntap Storage/send\nwait "
         "1");
    Play("tap Fair/Row:2\nwait 1\ntap Storage/egg\ntap Storage/send\nwait 1\ntap Fair/action\nwait 1");
    const EntityTrader::SellingSlots sold = Market().GetItemsBeeingSold();
    ASSERT_EQ(sold.size(), 2u);
    // Added up while both goods are still listed, for the check after the sale.
    const double price = Market().GetSellPrice(sold[0]).Count() + Market().GetSellPrice(sold[1]).Count();
    LeaveFor(30);
    EXPECT_FALSE(Market().IsSold());
    Play("skip 600\nwait 20\nlook market\ntap market\nwait 2");
    EXPECT_EQ(Count("coins"), coins + price);
    EXPECT_FALSE(FindWidget("Fair"));
}

TEST_F(MarketPlay, TheVanStaysAwayUntilTheGoodsAreSoldAlsoOverARestart) {
    Launch(6);
    // A function rather than a pointer, because the vehicle has to be looked up anew after the
    // restart.
    auto van = [] { return Market().GetViewComponentInChildren<Vehicle>(); };
    auto celebrates = [] { return FindWidget("Fireworks"); };
    ASSERT_TRUE(van()->Available());
    // Waits the full 15 seconds if all is well. Fireworks belong to a return, not to a van that
    // was there at launch.
    EXPECT_FALSE(RunUntil(celebrates, 15)) << "it has been at home all the time";
    Play("look market\nwait 1\ntap market\nwait 1\ntap Fair/selling\nwait 1\ntap Fair/Row:1\nwait 1\n"
         "tap Storage/bread\ntap Storage/max\ntap Storage/send\nwait 1\ntap Fair/action\nwait 40");
    const Vector3 far = van()->GetObject().Position();
    EXPECT_GT(far.x, 50);
    EXPECT_FALSE(van()->Available());
    LeaveFor(5);
    RunFor(5);
    EXPECT_FALSE(van()->Available());
    EXPECT_GT(van()->GetObject().Position().x, 50);

    Play("look market\ntap market\nwait 1\ntap Progress/one\nwait 3");
    // It must be on its way back: from 60 it has to be below 59 by now.
    EXPECT_LT(van()->GetObject().Position().x, far.x - 1);
    EXPECT_TRUE(RunUntil([&] { return van()->Available(); }, 30));
    // Asked without waiting, so the fireworks must already be there when the van becomes
    // available.
    EXPECT_TRUE(celebrates());
}

}
