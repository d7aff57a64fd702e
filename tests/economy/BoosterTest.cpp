/*
 * Checks how the booster levels in a player's profile switch bonuses on, raise them and switch
 * them off. The settings list bonuses under booster kinds and must be written before the player
 * starts. Levels then come from purchases, removals, loans or a loaded profile, and the effect is
 * read from items, storages, entities, prices or the saved section. Time is moved by hand, in the
 * running game or across a restart.
 */
#include "core/time/Clocks.h"
#include "economy/boosters/BonusAbilitySpeedUp.h"
#include "economy/boosters/BonusItem.h"
#include "economy/boosters/DecorBonusAbility.h"
#include "economy/boosters/VIP.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "services/bank/BankBundles.h"
#include "support/EntityTest.h"

// Writes its calls into one string, so that a test can compare their order as well as their
// number. Activation adds no level: a first purchase reads "on " and not "on 1 ".
class BonusThatTells : public BonusAbility {
    OBJECT(BonusThatTells, BonusAbility)
public:
    std::string told;

private:
    void OnActivate(const JsonObject&) override { told += "on "; }
    void OnLevelChanged() override { told += Format("{0} ", Level()); }
    void OnDeactivate() override { told += "off "; }
};
FIELDS(BonusThatTells)

namespace {

using enum BoosterType;

class Boosters : public EntityTest {
protected:
    Boosters() { ItemKind("saw", "unique"); }

    // Every kind is followed by a comma, the last one too, and Lists leaves one before its closing
    // brace when nothing is capped, so the JSON reader has to accept trailing commas.
    void Start(std::string_view bonuses, std::initializer_list<std::string> kinds, std::string_view scene = "") {
        std::string settings;
        for (const std::string& kind : kinds) settings += kind + ",";
        Data("settings/VIP.json", Format(R"({ "Bonuses": [ {0} ], "Settings": [ {1} ] })", bonuses, settings));
        StartPlayer(scene);
    }
    // Its bundle's tag is its name.
    static std::string Lists(BoosterType type, std::string_view bonus, bool capped = false) {
        return Format(R"({ "BoosterType": "{0}", "containedInBundles": ["{0}"], "Bonuses": ["{1}"], {2} })", type,
                      bonus, capped ? R"("cappedLevel": true)" : "");
    }
    static void Buy(BoosterType type) {
        VirtualGood good;
        good.Tag = ToText(type);
        VirtualGood::OnGlobalPurchased(good);
    }
    static void Wait(double seconds) { Skip(seconds), RunFor(0.2); }
    static void LoadBoosters(std::string_view json) {
        LoadWith({{"cdt", Format(R"({"bstr":{0}})", json)}});
        AwaitEntities();
    }
    static JsonObject Saved() { return SavedSection("cdt").GetObject("bstr"); }

    static constexpr std::string_view saws = R"({ "is": "BonusItem", "name": "saws", "Item": "saw" })";
};

TEST_F(Boosters, ABonusFollowsTheSumOfItsKinds) {
    // A bonus listed by two kinds has one level, the sum of both. Three purchases give 1, 2 and 3;
    // the fourth changes nothing because FreeSeeds is capped at 1.
    Start(R"({ "is": "BonusThatTells", "name": "b" })", {Lists(Multitool, "b"), Lists(FreeSeeds, "b", true)});
    for (BoosterType type : {Multitool, Multitool, FreeSeeds, FreeSeeds}) Buy(type);
    EXPECT_EQ(VIP::BoosterGetLevel(Multitool), 2);
    EXPECT_EQ(VIP::BoosterGetLevel(FreeSeeds), 1);

    // The second removal of FreeSeeds finds level 0 and the last call names no kind, so the bonus
    // hears of neither: 3 falls to 2, to 1, then off.
    for (BoosterType type : {FreeSeeds, FreeSeeds, Multitool, Multitool, None}) VIP::RemoveSubscribtionBonuses(type);
    EXPECT_EQ(VIP::GetBonusInfo<BonusThatTells>(Multitool)->told, "on 2 3 2 1 off ");
}

TEST_F(Boosters, EverybodyHoldsTheSubscription) {
    Start(saws, {Lists(Subscribtion, "saws")});
    VIP::RemoveSubscribtionBonuses(Subscribtion);
    EXPECT_TRUE(VIP::GetBonusInfo<BonusItem>(Subscribtion)->IsActive());
    EXPECT_EQ(Count("saw"), 3);

    VirtualGood good;
    good.Tag = "Subscribtion";
    ProductType type = ProductType::Consumable;
    BankBundles::CheckProductType(good, type);
    EXPECT_EQ(type, ProductType::Subscription);
}

TEST_F(Boosters, TheProfileKeepsLevelsTagsAndTheDataOfActiveBonuses) {
    Start(saws, {Lists(Fertilizer, "saws")});
    EXPECT_EQ(Saved().GetArray("bd").Count(), 0u);
    Buy(Fertilizer);
    // The friend's profile holds levels of 5, yet a purchase made during the visit goes to the
    // player's own: 1 + 1 gives the 2 saved below, with the tag listed once.
    VisitFriend({{"cdt", R"({"bstr":{"l":[5,5]}})"}});
    Buy(Fertilizer);
    ReturnHome();
    EXPECT_EQ(Saved().ToJson(), R"({"l":[0,2,1,0,0,0,0,0,0,0,0,0,0,0],"s":["Fertilizer"],"bd":[{"n":"saws","d":{"t":)" +
                                    ToText(VIP::GetBonusInfo<BonusItem>(Fertilizer)->NextTimer()) + "}}]}");

    // A level that is not a number reads as 0, the nines lie past the fourteen places of a saved
    // profile, and the 4 among the bonus data does not stop the load.
    LoadBoosters(R"({"l":[3,"x",0,0,0,0,0,0,0,0,0,0,-1,7,9,9,9],"bd":[{"n":"saws"},4]})");
    for (auto [type, level] : {std::pair{Multitool, 3}, {Fertilizer, 0}, {ReducePlantsTime, 0}, {FreeSpeedUp, 7}})
        EXPECT_EQ(VIP::BoosterGetLevel(type), level);
}

TEST_F(Boosters, ALentLevelIsNeitherSavedNorTakenFromWhatWasBought) {
    // While Multitool is active it lends one level to both other kinds. ReducePlantsTime has 1
    // bought + 1 lent = 2 and FreeSeeds stays at its cap of 1, so the share is 3 * 5 = 15 percent,
    // cut to 12.
    Start(R"({ "is": "BonusBooster", "name": "lender", "boosters": ["ReducePlantsTime", "FreeSeeds"] },
             { "is": "DecorBonusAbility", "name": "share", "singleDecorPercent": 5, "maxPercent": 12 })",
          {Lists(Multitool, "lender"), Lists(ReducePlantsTime, "share"), Lists(FreeSeeds, "share", true)});
    for (BoosterType type : {ReducePlantsTime, FreeSeeds, Multitool}) Buy(type);
    // Had the loan been saved with the profile, it would be added a second time here and
    // ReducePlantsTime would come back with 3.
    SaveAndReload();
    Restart();
    EXPECT_EQ(VIP::BoosterGetLevel(ReducePlantsTime), 2);
    EXPECT_EQ(DecorBonusAbility::PercentOf(ReducePlantsTime), 12);

    // FreeSeeds keeps its 1 because its own purchase still stands behind the cap, so two levels
    // remain: 2 * 5 = 10 percent.
    VIP::RemoveSubscribtionBonuses(Multitool);
    EXPECT_EQ(VIP::BoosterGetLevel(ReducePlantsTime), 1);
    EXPECT_EQ(VIP::BoosterGetLevel(FreeSeeds), 1);
    EXPECT_EQ(DecorBonusAbility::PercentOf(ReducePlantsTime), 10);
}

TEST_F(Boosters, AKindCannotRaiseItself) {
    Start(R"({ "is": "BonusBooster", "name": "loop", "booster": "Multitool" })", {Lists(Multitool, "loop")});
    Buy(Multitool);
    EXPECT_TRUE(TookOneError("Booster Multitool tries to activate itself!"));
    EXPECT_EQ(VIP::BoosterGetLevel(Multitool), 1);
}

TEST_F(Boosters, AnItemIsRefilledOnePieceACooldownUpToItsMaximum) {
    Start(saws, {Lists(Multitool, "saws")});
    int64_t timer;
    int cooldown;
    EXPECT_FALSE(BonusItem::GetTimerInfo(ItemId("saw"), timer, cooldown));
    Give("saw", 1);
    // Activation fills up to 3 instead of adding 3 to the one already held.
    Buy(Multitool);
    EXPECT_EQ(Count("saw"), 3);

    Items().RemoveItem(Stack("saw", 2));
    EXPECT_TRUE(BonusItem::GetTimerInfo(ItemId("saw"), timer, cooldown));
    EXPECT_EQ(timer, Clocks::Time() + 3600);
    Wait(3590);
    EXPECT_EQ(Count("saw"), 1);
    Wait(10);
    EXPECT_EQ(Count("saw"), 2);

    Give("saw", 1);
    BonusItem::GetTimerInfo(ItemId("saw"), timer, cooldown);
    EXPECT_EQ(timer, -1);
    Wait(7200);
    EXPECT_EQ(Count("saw"), 3);

    // In the background
    Items().RemoveItem(Stack("saw", 3));
    // 2.5 hours hold two whole cooldowns, so two pieces come, and the half hour already spent on
    // the third leaves 1800 seconds.
    Wait(2.5 * 3600);
    EXPECT_EQ(Count("saw"), 2);
    BonusItem::GetTimerInfo(ItemId("saw"), timer, cooldown);
    EXPECT_EQ(timer, Clocks::Time() + 1800);
}

TEST_F(Boosters, OfTwoRefillsOfOneItemTheEarlierTimerAndTheShorterCooldownAreTold) {
    Start(R"({ "is": "BonusItem", "name": "slow", "Item": "saw", "maxCountExp": 5, "cooldownExp": 900 },
             { "is": "BonusItem", "name": "quick", "Item": "saw", "maxCountExp": 2, "cooldownExp": 100 })",
          {Lists(Subscribtion, "slow"), Lists(Multitool, "quick")});
    Buy(Multitool);
    // After 1 is spent, 4 are left: below the 5 of slow but above the 2 of quick, so the timer is
    // slow's, 900 seconds. After 3 more, 1 is left and quick starts its 100. The cooldown told is
    // 100 in both rounds, even while quick is idle.
    for (auto [spent, wait] : {std::pair{1, 900}, {3, 100}}) {
        Items().RemoveItem(Stack("saw", spent));
        int64_t timer;
        int cooldown;
        ASSERT_TRUE(BonusItem::GetTimerInfo(ItemId("saw"), timer, cooldown));
        EXPECT_EQ(timer, Clocks::Time() + wait);
        EXPECT_EQ(cooldown, 100);
    }
}

TEST_F(Boosters, TheTimeAwayRefillsOnlyOnce) {
    Start(R"({ "is": "BonusItem", "name": "saws", "Item": "saw", "maxCountExp": 10, "cooldownExp": 100 })",
          {Lists(Subscribtion, "saws")});
    Items().RemoveItem(Stack("saw", 10));
    // 350 seconds hold three cooldowns of 100. The reload that follows must not count the same
    // absence again.
    Restart(100 + 250);
    EXPECT_EQ(Count("saw"), 3);
    SaveAndReload();
    EXPECT_EQ(Count("saw"), 3);

    // A timer of 0 is long overdue but brings a single piece, 3 to 4, and not a fill up to 10.
    LoadBoosters(R"({"bd":[{"n":"saws","d":{"t":0}}]})");
    EXPECT_EQ(Count("saw"), 4);
}

TEST_F(Boosters, ACooldownLastsAtLeastASecond) {
    Start(R"({ "is": "BonusItem", "name": "saws", "Item": "saw", "maxCountExp": 50, "cooldownExp": 0.2 })",
          {Lists(Subscribtion, "saws")});
    Items().RemoveItem(Stack("saw", 50));
    // At 0.2 seconds a piece this would give about 15; at one a second it is 2 or 3, depending on
    // how the steps fall.
    RunFor(3);
    EXPECT_NEAR(Count("saw"), 2.5, 0.5);
}

TEST_F(Boosters, StoragesGrowAlsoAfterARestartAndOnlyForTheProfileThatPaid) {
    Start(R"({ "is": "BonusStorage", "name": "big", "StorageTag": "silo", "Size": { "valueBase": 300 } },
             { "is": "BonusUnlimitedStorage", "name": "endless", "StorageTag": "barn" })",
          {Lists(Fertilizer, "big"), Lists(UnlimitedStorage, "endless")});
    Buy(Fertilizer);
    Buy(UnlimitedStorage);
    Restart();
    EXPECT_EQ(Items().GetStorage("silo").MaxCapacity(), 300);
    EXPECT_TRUE(Items().GetStorage("barn").Unlimited());

    LoadBoosters("null");
    EXPECT_EQ(Items().GetStorage("silo").MaxCapacity(), 100);
    EXPECT_FALSE(Items().GetStorage("barn").Unlimited());
}

TEST_F(Boosters, AnEntityIsPlacedOnceAndGoesWithItsBooster) {
    EntityKind("statue", "{}");
    Start(R"({ "is": "BonusEntity", "name": "gift", "entityData": "statue", "destroyAfterDeactivation": true })",
          {Lists(Multitool, "gift")});
    LoadBoosters(R"({"l":[1]})");
    EntityID id = Find("statue").ID();
    SaveAndReload();
    EXPECT_EQ(Entities().CountOf(&Kind("statue")), 1);
    EXPECT_EQ(Find("statue").ID(), id);

    VIP::RemoveSubscribtionBonuses(Multitool);
    EXPECT_EQ(Entities().CountOf(&Kind("statue")), 0);
    Buy(Multitool);
    EXPECT_EQ(Entities().CountOf(&Kind("statue")), 1);
}

TEST_F(Boosters, TheFreeSpeedUpComesBackWithTheNextDay) {
    Start(R"({ "is": "BonusAbilitySpeedUp", "name": "daily" })", {Lists(Subscribtion, "daily")});
    EXPECT_TRUE(BonusAbilitySpeedUp::Available());
    BonusAbilitySpeedUp::SetAvailable(false);
    Restart(3600);
    EXPECT_FALSE(BonusAbilitySpeedUp::Available());
    Restart(24 * 3600);
    EXPECT_TRUE(BonusAbilitySpeedUp::Available());
}

TEST_F(Boosters, OneSpeedUpADayCostsNothing) {
    EntityKind("oven", R"({ "components": { "JOB": { "queueSlotsBasic": 1, "queueSlotsMax": 1 } } })");
    Start(R"({ "is": "BonusAbilitySpeedUp", "name": "daily" })", {Lists(FreeSpeedUp, "daily")},
          R"({ "use": "services/Pricing", "set": { "GamePricing.TimeToGems": [ { "Price": 5 } ] } })");
    Create("oven");
    Give("gems", 100);
    // The price is read before the speed-up, while the job still runs. The oven is looked up on
    // each call because Restart comes between two of them.
    auto paid = [] {
        auto& queue = *Find("oven").GetData<ComponentJobQueueData>();
        queue.AddJob(100);
        const double before = Count("gems"), price = queue.SpeedUpPrice();
        EXPECT_TRUE(queue.SpeedUp());
        EXPECT_EQ(before - Count("gems"), price);
        return price;
    };
    EXPECT_EQ(paid(), 5) << "without the booster";
    Buy(FreeSpeedUp);
    EXPECT_EQ(paid(), 0);
    EXPECT_EQ(paid(), 5);
    Restart(24 * 3600);
    EXPECT_EQ(paid(), 0);
    Me().Save();  // the first of the new day
    EXPECT_EQ(paid(), 5);
}

}
