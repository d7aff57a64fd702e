/*
 * Tests a trader that sells a stock of offers to the player, takes goods in slots to sell for
 * coins, and can be hired to search for items. Most tests define a trader kind by a few JSON
 * members, start the map, open the trader and then follow coins, gems and item counts through each
 * step. Time is moved by Skip while the game runs, or by Restart with a save and load in between.
 * After a load the trader is a new object, so tests look it up again and attach their handlers
 * anew.
 */
#include "game_economy/TraderTest.h"

#include "core/time/Clocks.h"
#include "economy/pricing/Payment.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Result = EntityTrader::Result;

// On the way home a vehicle reports its return.
const char* const van = R"({ "children": [
    { "name": "van", "parts": [{ "is": "Vehicle", "PathIn": "#way", "SpeedNormal": 20 }] },
    { "name": "way", "parts": ["BezierPath"], "children": [{ "position": [9, 0, 0] }, { "position": [0, 0, 0] }] }] })";

class TraderTrade : public TraderTest {
protected:
    // Sets the counters to zero and listens to this one trader, so it has to be called again for
    // the object that a restart brings. The name hides the count of items in the base class, which
    // the tests therefore call as PlayerTest::Count.
    static void Count(EntityTrader& trader) {
        sent = home = ready = 0;
        trader.OnSend.Add<+[] { ++sent; }>();
        trader.OnAvailable.Add<+[] { ++home; }>();
        trader.OnRewardReady.Add<+[] { ++ready; }>();
    }
    static inline int sent = 0, home = 0, ready = 0;
};

TEST_F(TraderTrade, ARuinDrawsAndSavesNothingAndTradesFromItsRepairOn) {
    Trader("market");
    Start();
    Create<EntityTrader>("market");
    Me().SetLevel(6);
    SaveAndReload();
    auto& market = Find<EntityTrader>("market");
    EXPECT_THAT(market.Items(), IsEmpty());
    // The stock is saved under "g"; a ruin has none, so the key is left out altogether.
    EXPECT_FALSE(market.Serialize().Has("g"));
    Repair(market);
    EXPECT_THAT(market.Items(), SizeIs(4));  // 3.5
    EXPECT_THAT(Slots(market), SizeIs(4));
    // A higher level adds to the stock at once, without a restock.
    Me().SetLevel(13);
    EXPECT_THAT(market.Items(), SizeIs(5));
    // The book lets go of what the stock was drawn from.
    EXPECT_THAT(Tasks::Current()->ActiveQuests(), IsEmpty());
}

TEST_F(TraderTrade, AnOfferIsBoughtForItsPriceAndWhatHindersItIsTold) {
    static int upgrades = 0, banks = 0;
    ItemStorage::OnUpgradeRequested.Add<+[] { ++upgrades; }>();
    Payment::OnBankWindowRequested.Add<+[] { ++banks; }>();
    Trader("market");
    Start();
    EntityTrader& market = Opened("market");
    auto& stock = market.Items();
    stock[0] = EntityTrader::ItemFlagged(ItemId("fig"), 1);
    // A fig is worth 10, so the price is 12.5 and comes out as 12. That leaves 988 of the 1000
    // coins.
    stock[0]->PriceKoef = 1.25f;
    stock[1] = EntityTrader::ItemFlagged(ItemId("air"), 3);
    EXPECT_EQ(market.GetBuyPrice(stock[0]).Count(), 12);
    EXPECT_EQ(market.GetBuyPrice(stock[1]).Count(), 3);

    EXPECT_TRUE(market.Buy(stock[0], false, nullptr));
    EXPECT_TRUE(stock[0]->IsBought && PlayerTest::Count("fig") == 1 && PlayerTest::Count("coins") == 988);

    // With the fig just bought, 99 items are held and 3 more don't fit, so the storage's upgrade
    // is offered and no coins are taken.
    Give("nut", 98);
    EXPECT_EQ(market.CanBuy(stock[1]), Result::NotEnoughSpace);
    EXPECT_FALSE(market.Buy(stock[1], false, nullptr));
    EXPECT_EQ(upgrades, 1);
    Take("nut", 50);
    // Leaves 2 coins for an offer that costs 3. There is room again by now, so this time the bank
    // is what the player is shown.
    Take("coins", 986);
    EXPECT_FALSE(market.Buy(stock[1], false, nullptr));
    EXPECT_EQ(banks, 1);
    EXPECT_TRUE(!stock[1]->IsBought && PlayerTest::Count("air") == 0 && PlayerTest::Count("coins") == 2);
    // An offer is recognized as the very object in the list; a copy with the same contents isn't
    // accepted.
    EXPECT_EQ(market.CanBuy(stock[0].Clone()), Result::NotInTheList);
}

TEST_F(TraderTrade, ARestockBringsTheRequestedItemFirstAndSlotsGrowDearer) {
    Trader("market", R"("RequestPrices": [{ "item": "coins", "count": 30 }, { "item": "coins", "count": 80 }])");
    Start();
    EntityTrader& market = Opened("market");
    const ItemData *fig = Stack("fig", 1).Data(), *nut = Stack("nut", 1).Data(), *map = Stack("map", 1).Data();
    // Each round pays once, for the map. Once a request stands there is no further price, so
    // changing it to the wanted item is free, and the speedup then delivers that item in the first
    // stall.
    for (const ItemData* wanted : {fig, nut, fig}) {
        EXPECT_TRUE(market.Request(map));
        EXPECT_FALSE(market.GetRequestPrice());
        EXPECT_TRUE(market.Request(wanted));
        market.BuySpeedup();
        EXPECT_EQ(market.Items()[0].Data(), wanted);
        EXPECT_FALSE(market.ItemRequested());
    }
    // The prices go 30, 80, 80: past the end of the list the last one is repeated.
    EXPECT_EQ(PlayerTest::Count("coins"), 1000 - 30 - 80 - 80);
    EXPECT_EQ(PlayerTest::Count("gems"), 100 - 3 * 5);

    // What the generator doesn't offer is no reason for empty stalls.
    market.SetItemRequested(map);
    market.BuySpeedup();
    EXPECT_TRUE(TookOneError("Failed to generate request for item: map"));
    EXPECT_THAT(market.Items(), SizeIs(2));

    // It was paid for, and waits for the next delivery.
    for (int bought : {1, 2}) {
        market.BuyStockSlot();
        market.BuySellSlot();
        EXPECT_THAT(market.Items(), SizeIs(2 + bought));
        EXPECT_THAT(Slots(market), SizeIs(4 + bought));
    }
    EXPECT_EQ(market.ItemRequested(), map);
    // Four speedups at 5 gems, then two slots of each sort. The first slot of a sort costs 1 and
    // the second 3, which leaves 72.
    EXPECT_EQ(PlayerTest::Count("gems"), 100 - 4 * 5 - 2 * (1 + 3));
}

TEST_F(TraderTrade, WithoutAGeneratorTheFillEndsAndWithoutAPriceNothingIsRequested) {
    // No generator has this number, so filling the stock has to give up with an error and not go
    // on looking. No request prices are given either, so a request is refused, and with nothing
    // loaded there is nothing to sell.
    Trader("market", R"("StockGenerator": 99)");
    Start();
    EntityTrader& market = Opened("market");
    EXPECT_FALSE(market.Request(Stack("fig", 1).Data()));
    EXPECT_FALSE(market.Sell(false) || market.Sell(true));
    EXPECT_THAT(market.Items(), IsEmpty());
    EXPECT_FALSE(TakeErrors().empty());
}

TEST_F(TraderTrade, APackLeavesTogetherAndItsCoinsSurviveARestart) {
    Trader("market");
    Start();
    Me().SetLevel(10);
    EntityTrader& market = Opened("market");
    Count(market);
    Give("fig", 5);
    Give("nut", 2);
    market.SellingLoad(1, Stack("fig", 5));
    market.SellingLoad(3, Stack("nut", 2));
    // Refused, since just 2 nuts were handed out; slot 0 stays empty.
    market.SellingLoad(0, Stack("nut", 3));
    EXPECT_THAT(Slots(market), ElementsAre("-", "5 fig", "-", "2 nut"));
    EXPECT_TRUE(market.Sell(false));
    EXPECT_EQ(PlayerTest::Count("fig") + PlayerTest::Count("nut"), 0);
    EXPECT_EQ(market.NextAvailableDuration(), 1500);
    EXPECT_EQ(sent, 1);
    // Unloading after the sale has begun must change nothing, as the goods have already left.
    market.SellingLoad(1, nullptr);
    EXPECT_THAT(Slots(market), ElementsAre("-", "5 fig", "-", "2 nut"));

    Restart(1000);
    auto& later = Find<EntityTrader>("market");
    // After the load the filled slots have moved to the front, and the empty ones follow.
    EXPECT_THAT(Slots(later), ElementsAre("5 fig", "2 nut", "-", "-"));
    EXPECT_FALSE(later.IsSold() || later.IsPendingReward());
    Count(later);
    // With the 1000 seconds of the restart this makes 1499, and the 3 that run pass the 1500 of
    // the sale.
    Skip(499);
    RunFor(3);
    EXPECT_EQ(home, 1);
    EXPECT_TRUE(later.IsSold() && later.IsPendingReward());
    EXPECT_TRUE(later.GetReward());
    // Five figs at 9 coins make the first 45, the two nuts bring the other.
    EXPECT_EQ(PlayerTest::Count("coins"), 1000 + 45 + 45);
}

TEST_F(TraderTrade, AStallSellsWhatIsLoadedAndWhatComesLaterEndsWithTheFirst) {
    Trader("stall", R"("SellAsPack": false, "sellSpeedUpPrice": 3)");
    Start();
    EntityTrader& stall = Opened("stall");
    Count(stall);
    Give("fig", 10);
    // Not selling as a pack, the stall takes goods and starts their sale as soon as they are
    // loaded, without a call of Sell.
    stall.SellingLoad(2, Stack("fig", 2));  // 20 / 1.1 * 30
    EXPECT_EQ(PlayerTest::Count("fig"), 8);
    Skip(100);
    stall.SellingLoad(0, Stack("fig", 4));
    EXPECT_EQ(stall.SellingGetItem(0)->Time, stall.SellingGetItem(2)->Time);
    // The price of 3 counts for each slot still selling, here two.
    EXPECT_EQ(stall.SellSpeedUpPrice(), 6);
    EXPECT_EQ(ready, 0);
    Skip(441);
    RunFor(3);
    // Each of the two slots reports its reward, but the trader becomes available just once.
    EXPECT_EQ(ready, 2);
    EXPECT_EQ(home, 1);

    // Beside finished goods others are sold at once, also after a load, which forgets when that sale was.
    EXPECT_TRUE(stall.GetReward(0));
    SaveAndReload();
    auto& later = Find<EntityTrader>("stall");
    later.SellingLoad(1, Stack("fig", 3));
    EXPECT_TRUE(later.SellingGetItem(1).TimerReached());
    EXPECT_TRUE(later.GetReward());
    // The slots held 2, 4 and 3 figs, so 9 figs at 9 coins.
    EXPECT_EQ(PlayerTest::Count("coins"), 1000 + 81);
    // An empty stall begins anew.
    later.SellingLoad(1, Stack("fig", 1));
    EXPECT_FALSE(later.SellingGetItem(1).TimerReached());
    // One slot is selling, so this costs 3 gems, the sole ones spent in the test.
    later.SellSpeedup(true);
    EXPECT_TRUE(later.IsPendingReward() && later.IsSold());
    Give("fig", 1);
    later.SellingLoad(0, Stack("fig", 1));
    EXPECT_TRUE(later.SellingGetItem(0).TimerReached());
    EXPECT_EQ(PlayerTest::Count("gems"), 97);
}

TEST_F(TraderTrade, GoodsThatAreMissingAtTheSaleAreBoughtOrUnloaded) {
    // Static so that the handler, a plain function without captures, can store both answers for
    // the loop below.
    static Payment::Action accept, decline;
    Payment::OnConfirmationRequested.Add<+[](const ItemList&, Payment::Action yes, Payment::Action no, const Item&) {
        accept = yes, decline = no;
    }>();
    Trader("market");
    Start();
    EntityTrader& market = Opened("market");
    for (bool buys : {false, true}) {
        Give("fig", 4);
        market.SellingLoad(0, Stack("fig", 3));
        // Loading doesn't take the figs yet, so each slot of 3 passes with 4 at hand. The sale
        // needs 6, finds 2 missing and asks. Accepting sends both slots; declining empties them.
        market.SellingLoad(1, Stack("fig", 3));
        EXPECT_FALSE(market.Sell(false));
        (buys ? accept : decline)();
        EXPECT_EQ(market.GetItemsBeeingSold().size(), buys ? 2u : 0u);
        EXPECT_THAT(market.GetItemsSelling(), IsEmpty());
        Take("fig", PlayerTest::Count("fig"));
    }
}

TEST_F(TraderTrade, TheLimitIsTheKindsUnlessMoreIsHeldThanHasRoom) {
    Trader("market");
    Start();
    EntityTrader& market = Opened("market");
    EXPECT_EQ(market.GetMaxSellCount(Stack("fig", 0).Data()), 9);
    EXPECT_EQ(market.GetMaxSellCount(Stack("map", 0).Data()), 0);
    EXPECT_EQ(market.GetMaxSellCount(nullptr), 0);
    Give("fig", 130);
    // Holding more than the storage has room for lifts the usual limit of 9, so that the whole
    // excess can go at once.
    EXPECT_EQ(market.GetMaxSellCount(Stack("fig", 0).Data()), 130);
    EXPECT_EQ(market.GetSellPrice(Stack("fig", 1)).Count(), 9);
    EXPECT_EQ(market.GetSellPrice(Stack("air", 4)).Count(), 4);
}

TEST_F(TraderTrade, ItsVehicleLeavesWithTheGoodsAndItsReturnOpensTheMarket) {
    Trader("market", R"("WaitTime": "60")", van);
    Start();
    Create<EntityTrader>("market");
    auto& market = Find<EntityTrader>("market");
    auto& vehicle = *market.GetViewComponentInChildren<Vehicle>();
    RunFor(3);
    // The ruin stays closed however long one waits. Its repair starts the vehicle, and the market
    // opens when that arrives.
    EXPECT_FALSE(market.IsAvailable());
    Count(market);
    Repair(market);
    EXPECT_EQ(home, 0);
    EXPECT_TRUE(RunUntil([&] { return market.IsAvailable(); }));
    EXPECT_EQ(home, 1);

    Give("fig", 1);
    market.SellingLoad(0, Stack("fig", 1));
    EXPECT_TRUE(market.Sell(false));
    EXPECT_FALSE(market.IsAvailable());
    // This one is back long before the goods are sold, and its trader still tells of the end.
    EXPECT_TRUE(RunUntil([&] { return vehicle.Available(); }));
    // Home is counted twice for one sale here: now for the vehicle, and again when the 60 seconds
    // of the sale are over.
    EXPECT_EQ(home, 2);
    EXPECT_FALSE(market.IsSold());
    Skip(60);
    RunFor(2);
    EXPECT_EQ(home, 3);
}

TEST_F(TraderTrade, TheStockIsRenewedByTheFirstSaveOrLoadAfterItsHour) {
    Trader("market", R"("RestockHours": [15], "RequestPrices": [{ "item": "coins", "count": 30 }])");
    Start();
    Opened("market");
    // Looked up at each use, because every restart replaces the trader.
    auto market = [] { return &Find<EntityTrader>("market"); };
    auto bought = [&] { return market()->Items()[0]->IsBought; };
    auto buy = [&] { market()->Buy(market()->Items()[0], false, nullptr); };

    buy();
    Me().Save();
    EXPECT_TRUE(bought());
    // The stock is still old before this and new after it, so the game's clock starts within the
    // three hours before 15 o'clock.
    Skip(3 * 3600);  // and the game saves by itself
    EXPECT_FALSE(bought());
    buy();
    // Twenty hours on it is the next day but not yet 15 o'clock, so the bought offer remains. The
    // 4 hours after that cross the hour.
    Restart(20 * 3600);
    EXPECT_TRUE(bought());
    Restart(4 * 3600);
    EXPECT_FALSE(bought());

    // The price of a request begins anew with the day.
    market()->Request(Stack("fig", 1).Data());
    EXPECT_EQ(market()->Serialize().Get("rqm", 0), 1);
    Skip(20 * 3600);
    EXPECT_FALSE(market()->Serialize().Has("rqm"));
}

TEST_F(TraderTrade, AHiredTraderSearchesOnceAnHourAndOneOfferIsBought) {
    Trader("market", R"("searchItemCount": [[1, 1], [3, 3]], "foundItemPrices": [2, 2])");
    Start();
    EntityTrader& market = Opened("market");
    const ItemData* fig = Stack("fig", 1).Data();
    EXPECT_THAT(market.Search(fig), IsEmpty());
    const EntityTrader::HirePrice day{24, {fig, 0}};
    // Hiring twice adds up to 48 hours, which is why the trader is still hired after 47. Its price
    // is zero figs, so nothing has to be given first.
    for (int i = 0; i < 2; ++i) market.Hire(day);
    Skip(47 * 3600);
    EXPECT_THAT(Listed(market.Search(fig)), ElementsAre("5 fig", "15 fig"));
    // A second search within the same hour finds nothing, and the offers of the first one remain
    // to be bought.
    EXPECT_THAT(market.Search(fig), IsEmpty());
    SaveAndReload();
    auto& later = Find<EntityTrader>("market");
    later.BuyHired(EntityTrader::ItemFlagged(later.FoundItems()[1]));
    EXPECT_EQ(PlayerTest::Count("fig"), 15);
    // Fifteen figs worth 10 each, at twice their price, cost 300. Buying one offer clears the
    // others as well.
    EXPECT_EQ(PlayerTest::Count("coins"), 700);
    EXPECT_THAT(later.FoundItems(), IsEmpty());
    // One hour and a second after the 47 hours, the 48 hired ones are over.
    Skip(3601);
    EXPECT_FALSE(later.IsHired());
}

TEST_F(TraderTrade, ADamagedRecordCostsOnlyWhatIsDamaged) {
    Trader("market");
    Start();
    Opened("market");
    // A deep copy, so that the changes below don't reach into the trader before Deserialize is
    // called.
    JsonObject record = Find<EntityTrader>("market").Serialize().DeepCopy();
    for (const char* key : {"t", "tl", "st", "p", "c", "s", "rq", "rqm"}) record.Set(key, 1e300);
    record.Set("sp", 1);
    record.Set("g", JsonArray({JsonObject{{"n", 1e99}, {"c", 2}}, 5, JsonObject{{"n", ItemId("fig")}, {"c", -4}}}));
    // Of the three sales just the last is whole, and its time is long past. It has to pay out 3 *
    // 9 = 27 coins in spite of its neighbours.
    record.Set("sl", JsonArray({JsonObject{{"n", 123456}, {"c", 2}, {"t", 5}}, "x",
                                JsonObject{{"n", ItemId("fig")}, {"c", 3}, {"t", 5}}}));
    auto& market = Find<EntityTrader>("market");
    market.Deserialize(record);
    EXPECT_THAT(Slots(market), SizeIs(5));
    EXPECT_TRUE(market.GetReward(1));
    EXPECT_EQ(PlayerTest::Count("coins"), 1027);
    SaveAndReload();

    // A sale that would end in a thousand years.
    const JsonObject sold{{"n", ItemId("fig")}, {"c", 3}, {"t", Clocks::Time() + 31'536'000'000}};
    for (std::optional<double> length : {std::optional<double>(), std::optional(1e300)}) {
        record.Set("t", Clocks::DateTimeNow().AddDays(365'000).ToBinary());
        record.Set("tl", length ? JsonValue(*length) : JsonValue());
        record.Set("sl", JsonArray({sold}));
        auto& away = Find<EntityTrader>("market");
        away.Deserialize(record);
        EXPECT_FALSE(away.IsSold());
        // Whatever the record claims, with its length absent or absurd, the sale must be over
        // after 31 days at the latest.
        Skip(31 * 86'400);
        EXPECT_TRUE(away.IsSold());
        EXPECT_TRUE(away.SellingGetItem(0).TimerReached());
    }
}

}
