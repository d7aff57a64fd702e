/*
 * Checks how seconds, coins and items are turned into gem prices and how tables, category rows and
 * hooks change the result. A value first picks a row of a step table; a category row may then
 * rework it, with subscribers called around that step. Modifiers on an item's own price, time and
 * experience are a separate chain, kept per item and owner.
 */
#include "economy/pricing/GamePricing.h"

#include "support/EntityTest.h"

namespace {

class Pricing : public EntityTest {
protected:
    Pricing() {
        plank = ItemKind("plank", "goods", R"("BasicPrice": 10, "BasicTime": 30, "ExpOnUse": 2)");
        token = ItemKind("token", "currencies", R"("BasicPrice": 1)");
        Data("tables/entities/beds/_folder.json", "{}");
        EntityKind("beds/peas", "{}");
        EntityKind("beds/beans", "{}");
        // In the same category, but with settings of its own.
        EntityKind("beds/hut", R"({ "Settings": {} })");
    }
    void Start(std::string_view tables) {
        StartPlayer(Format(R"({ "name": "Pricing", "parts": [ { "is": "GamePricing", {0} } ] })", tables));
    }

    int plank, token;
};

struct Countdown final : GamePricing::IHandle {
    Countdown(int seconds, const DatabaseEntry& kind) : seconds(seconds), kind(&kind) {}
    int Timer() const override { return seconds; }
    const DatabaseEntry* Entry() const override { return kind; }

    int seconds;
    const DatabaseEntry* kind;
};

class Tutor : public Object {
public:
    void MakeFree(double& price) { price = 0; }
    void AddOne(double& price) { price += 1; }
    void CountChange() { ++changes; }
    int changes = 0;
};

}

TEST_F(Pricing, ATableIsAStepFunctionWhoseLastRowServesAllBeyond) {
    Start(R"("TimeToGems": [ { "Value": 60, "Price": 1 }, { "Value": 150, "Expression": "V / 60 * L" },
                             { "Value": 3600, "Price": 10 }, { "Value": 86400, "Price": 100 } ])");
    Me().SetLevel(3);
    // A row serves values up to and including its own: 60 still costs 1, while 150 takes the
    // second row, 150 / 60 * 3 = 7.5 at level 3. 151 moves on to 10, and nothing above zero is
    // charged for zero or less.
    for (auto [seconds, price] : {std::pair{-5, 0.0}, {0, 0}, {30, 1}, {60, 1}, {150, 7.5}, {151, 10}, {100'000, 100}})
        EXPECT_EQ(GamePricing::SpeedUpPrice(seconds), price) << seconds;
    EXPECT_EQ(GamePricing::CoinPrice(50), 0) << "its table is empty";
}

TEST_F(Pricing, ACategoryRowServesEntriesOfTheSameSettingsBetweenTwoTurnsOfTheHook) {
    Start(R"("TimeToGems": [ { "Expression": "V / 60" } ],
             "SettingsExpressions": [ { "Entry": "entities/peas", "Expression": "X * 3 + 5" } ])");
    // 150 / 60 = 2.5 and 2.5 * 3 + 5 = 12.5. The row names peas but serves beans as well; hut has
    // its own settings and keeps the unrounded 2.5.
    EXPECT_EQ(GamePricing::SpeedUpPrice(150, &Kind("beans")), 12) << "12.5 goes to the even side";
    EXPECT_EQ(GamePricing::SpeedUpPrice(150, &Kind("hut")), 2.5);

    Tutor tutor;
    GamePricing::PriceCalculationModified.Add<&Tutor::CountChange>(&tutor);
    GamePricing::TimePriceCalculate.AddOnce<&Tutor::AddOne>(&tutor);
    // The hook runs before the category row and again after it. Without an entry, as in the last
    // price below, it runs once: 1 + 1 = 2.
    EXPECT_EQ(GamePricing::SpeedUpPrice(60, &Kind("beans")), (1 + 1) * 3 + 5 + 1);
    GamePricing::TimePriceCalculate.AddOnce<&Tutor::MakeFree>(&tutor);
    EXPECT_EQ(GamePricing::SpeedUpPrice(60, &Kind("beans")), 0);
    GamePricing::TimePriceCalculate.Remove<&Tutor::MakeFree>(&tutor);
    EXPECT_EQ(GamePricing::SpeedUpPrice(60), 2);
    // Two additions and one removal of a subscriber make three changes; asking for prices does not
    // count.
    EXPECT_EQ(tutor.changes, 3);
}

TEST_F(Pricing, ManyAtOnceAreDiscountedByTheFirstRowThatAnyOfThemHas) {
    Start(R"("TimeToGems": [ { "Expression": "V / 10" } ],
             "SettingsMassExpressions": [ { "Entry": "entities/peas", "Expression": "NUM / 4" } ])");
    auto price = [](std::vector<const GamePricing::IHandle*> handles) { return GamePricing::SpeedUpPrice(handles); };
    Countdown tiny(1, Kind("hut")), ten(100, Kind("hut")), twenty(200, Kind("hut")), thirty(300, Kind("hut"));
    Countdown bed(110, Kind("beans"));
    // 10 + 20 + 30 = 60, less a fifth.
    EXPECT_EQ(price({&ten, &twenty, &thirty}), 48);
    // The row's result is the share taken off. The null handle does not count, so NUM is 2 and
    // half of 10 + 11 is 10.5, which becomes 10. In the next case NUM is 5 and the share 1.25,
    // hence the lower limit of 0.
    EXPECT_EQ(price({&ten, nullptr, &bed}), 10);
    EXPECT_EQ(price({&bed, &ten, &ten, &ten, &ten}), 0) << "never below nothing";
    EXPECT_EQ(price({&tiny}), 0);
    EXPECT_EQ(GamePricing::MassSpeedUpDiscount({}), 0);
}

TEST_F(Pricing, AnItemCostsAtLeastOneAPieceButACurrencyOnlyItsWorth) {
    Start(R"("CoinToGems": [ { "Value": 30, "Price": 1 }, { "Value": 3000, "Price": 40 } ])");
    // Three planks are worth 30 coins, which is 1 gem, but the floor of one gem a piece makes it
    // 3.
    EXPECT_EQ(GamePricing::ItemPrice(Item(plank, 3)), 3);
    // Entries are priced one by one: 40 coins and 3000 coins cost 40 gems each, and the empty item
    // adds nothing. One sum of 3040 coins would cost just 40.
    EXPECT_EQ(GamePricing::ItemPrice(ItemList{Item(plank, 4), Item(), Item(token, 3000)}), 80);

    Tutor tutor;
    GamePricing::CoinPriceCalculate.AddOnce<&Tutor::MakeFree>(&tutor);
    // The floor is applied after the hook, so even a free price ends at 4 for four pieces.
    EXPECT_EQ(GamePricing::ItemPrice(Item(plank, 4)), 4);
}

TEST_F(Pricing, ATapTakesWholeSecondsOff) {
    Start(R"("TapSpeedup": [ { "Expression": 7.9 } ], "TapSettingsExpressions": [
             { "Entry": "entities/peas" }, { "Entry": "entities/peas", "Expression": "X / 2" } ])");
    EXPECT_EQ(GamePricing::TapSpeedUpTime(100, &Kind("hut")), 7);
    // The first row for peas has no expression and is passed over. The halved value is rounded,
    // not cut, or it would be 3.
    EXPECT_EQ(GamePricing::TapSpeedUpTime(100, &Kind("beans")), 4);
}

TEST_F(Pricing, ModifiersApplyInTheOrderOfTheirFirstRegistration) {
    Start("");
    const ItemData* kind = Item(plank, 0).Data();
    auto& prices = GamePricing::PriceMultiplier;
    Tutor first, second, stranger;
    prices.Register(plank, &first, [](double& value) { value += 100; });
    prices.Register(plank, &second, [](double& value) { value *= 2; });
    // A second registration by the same owner replaces the first one in its old place: (10 + 1) *
    // 2 = 22. Moved to the end it would give 10 * 2 + 1 = 21.
    prices.Register(plank, &first, [](double& value) { value += 1; });
    prices.Register(plank, nullptr, [](double& value) { value = 0; });
    prices.Unregister(plank, &stranger);
    EXPECT_EQ(GamePricing::GetFinalPrice(kind), 22);
    prices.Unregister(plank, &first);
    EXPECT_EQ(GamePricing::GetFinalPrice(kind), 20);
    EXPECT_EQ(GamePricing::GetFinalTime(kind), 30);
    EXPECT_EQ(GamePricing::GetFinalExp(kind), 2);
    EXPECT_EQ(GamePricing::GetFinalPrice(nullptr), 0);

    Restart();
    prices.UpdateMultiplier(plank);
    EXPECT_EQ(GamePricing::GetFinalPrice(kind), 10);
}

TEST_F(Pricing, InTheVillageMoreNeverCostsLessAndPricesAreWhole) {
    StartPlayer(R"({ "use": "services/Pricing" })");
    double time = 1, coins = 1;
    for (int value = 1; value < 200'000; value += 1 + value / 500) {
        // std::exchange stores the new price and hands back the previous one for the comparison.
        // Both start at 1, so even the smallest value has to cost at least one gem.
        ASSERT_LE(std::exchange(time, GamePricing::SpeedUpPrice(value)), GamePricing::SpeedUpPrice(value)) << value;
        ASSERT_LE(std::exchange(coins, GamePricing::CoinPrice(value)), GamePricing::CoinPrice(value)) << value;
        // Neither fraction can be negative, so the sums agree only if both prices are whole.
        ASSERT_EQ(time + coins, std::floor(time) + std::floor(coins)) << value;
    }
}
