/*
 * Follows upgrades from purchase to effect on an oven that makes tart from 2 plum in time 5. Start
 * turns a list of effects into the oven's upgrade packs, so an effect's position is the index
 * later given to Take. A taken upgrade changes the oven's own recipe or the price and experience
 * of tart, comes back with a load, and ends when it is deactivated or the oven is destroyed. The
 * tests read the outcome through Recipe and TartPrice.
 */
#include "economy/production/ComponentJobQueueData.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "engine/draw/Sprite.h"
#include "services/statistics/Statistics.h"
#include "support/EntityTest.h"

namespace {

using enum ComponentUpgradesData::CanTakeUpgradeResult;

std::vector<std::string> reported;

// Looks into data just for this one event, whose first entry is the kind and index of the pack,
// such as oven_1.
void Hear(std::string_view name, int, std::span<const std::string> data) {
    if (name == std::string_view(StatEvent::UP_BOUGHT)) reported.push_back(data[0]);
}

class Upgrades : public EntityTest {
protected:
    // An oven whose packs have these effects, at 10 coins each.
    void Start(std::initializer_list<std::string_view> effects) {
        ItemKind("tart", "goods", R"("BasicPrice": 20, "ExpOnUse": 4)");
        ItemKind("plum", "crops");
        ItemKind("lard");
        std::string packs;
        // Every pack ends in a comma, the last one too, which the list has to tolerate.
        for (std::string_view effect : effects)
            packs += Format(R"({ "Items": { "coins": 10 }, "Upgrade": {0} },)", effect);
        EntityKind("oven", Format(R"({ "components": { "UPG": { "UpgradeCount": {0}, "Upgrades": [ {1} ] },
            "JOB": { "RecipeList": [ { "Item": "tart", "Components": { "plum": 2 }, "Time": 5 } ] } } })",
                                  effects.size(), packs));
        StartPlayer(R"({ "use": "services/Pricing" })");
        Create("oven");
    }
    // Looked up at each call, so tests still reach the right oven after a reload.
    static ComponentUpgradesData& Oven() { return *Find("oven").GetData<ComponentUpgradesData>(); }
    static ItemCraftData& Recipe(EntityBase& oven = Find("oven")) {
        return *oven.GetData<ComponentJobQueueData>()->RecipeList[0];
    }
    // Free by default, so tests of the effects need no coins.
    static auto Take(int index, bool free = true) { return Oven().TakeUpgrade(Oven().GetUpgrade(index), free); }
    static double TartPrice() { return GamePricing::GetFinalPrice(Stack("tart", 1).Data()); }

    // Names no multiplier, so the default applies, which halves the time.
    static constexpr std::string_view faster = R"({ "is": "UpgradeMultiplyRecipeTime" })",
                                      dearer = R"({ "is": "UpgradeRecipeIncome", "Multiplier": 1.5 })",
                                      more =
                                          R"({ "is": "UpgradeIncraseProduceCount", "ProduceChanges": { "tart": 2 } })";
};

TEST_F(Upgrades, APackIsPaidAndReportedOnce) {
    Start({faster, more});
    Statistics::OnEvent.Add<&Hear>();
    EXPECT_EQ(Take(1, false), NeedItems);
    Give("coins", 25);
    EXPECT_EQ(Take(1, false), Success);
    // Refused because it is taken already; the next index lies beyond the two packs.
    EXPECT_EQ(Take(1, false), Error);
    EXPECT_EQ(Take(2, false), Error);
    // A pack must belong to the component that takes it, so the second oven's upgrade is refused
    // by the first.
    EXPECT_EQ(Oven().TakeUpgrade(Create("oven").GetData<ComponentUpgradesData>()->NextUpgrade(), false), Error);
    EXPECT_EQ(Take(0, true), Success);

    // One pack was paid for, 25 - 10 = 15. The free one is reported all the same.
    EXPECT_EQ(Count("coins"), 15);
    EXPECT_EQ(reported, (std::vector<std::string>{"oven_1", "oven_0"}));
    EXPECT_EQ(Oven().NextUpgrade(), nullptr);
    EXPECT_EQ(Oven().GetUpgradeHardPrice(1).Count(), 6);
}

TEST_F(Upgrades, ChangeOnlyTheirOwnEntityAndComeBackWithALoad) {
    // A null effect cannot be taken: its flag is saved as false, and after the load it is still
    // the next upgrade, at index 1.
    Start({faster, "null", more, dearer});
    for (int index : {0, 1, 2, 3}) Take(index);
    EXPECT_NE(SavedSection("en").ToJson().find(R"("UPG":{"u":[true,false,true,true]})"), std::string::npos);
    SaveAndReload();
    Restart();

    EXPECT_EQ(Oven().NextUpgradeIndex(), 1);
    // Half of 5 is 2.5, kept as 2. The count becomes 1 + 2 = 3 and the price 20 * 1.5 = 30.
    EXPECT_EQ(Recipe().Time, 2);
    EXPECT_EQ(Recipe().Item.Count(), 3);
    EXPECT_EQ(TartPrice(), 30);
    // A new oven starts from the authored recipe, which shows that the upgrades changed only what
    // the first one owns.
    ItemCraftData& plain = Recipe(Create("oven"));
    EXPECT_EQ(plain.Time, 5);
    EXPECT_EQ(plain.Item.Count(), 1);
}

TEST_F(Upgrades, PriceAndExperienceEffectsStackAndEndWithTheEntity) {
    Start({dearer, R"({ "is": "UpgradeIncreasePrice", "Items": ["tart"], "Multiplier": 2, "Add": 3 })",
           R"({ "is": "UpgradeRecipeExp", "Multiplier": 1.25 })"});
    for (int index : {0, 1, 2}) Take(index);
    // 20 * 1.5 * 2 + 3 = 63. Adding comes after all multiplying; with the 3 added before the 1.5
    // it would be 64.5.
    EXPECT_EQ(TartPrice(), 63);
    EXPECT_EQ(GamePricing::GetFinalExp(Stack("tart", 1).Data()), 5);
    EXPECT_EQ(Oven().Upgrades[1].Upgrade->GetDescription().Subicons.at(0).Text, "+100%+3");
    EXPECT_EQ(Oven().Upgrades[2].Upgrade->GetDescription().Subicons.at(0).Text, "+25%");
    // The text gives the change and not the factor, so 0.8 reads as -20% just as 2 reads as +100%.
    EXPECT_EQ(UpgradeData::MultiplierToText(0.8f), "-20%");

    Find("oven").Destroy();
    EXPECT_EQ(TartPrice(), 20);
}

TEST_F(Upgrades, ComponentsAreSwappedAndSwappedBack) {
    // Taking away 2 uses up all the plum, so it leaves the list instead of staying with a count of
    // 0.
    Start({R"({ "is": "UpgradeModifyRecipeComponents",
                "mods": [ { "RecipeForItem": "tart", "RecipeDelta": { "plum": -2, "lard": 1 } } ] })"});
    Take(0);
    EXPECT_EQ(Recipe().Components, ItemList{Stack("lard", 1)});
    Oven().Upgrades[0].Upgrade->Deactivate();
    // Must stop the test on failure, because the next line indexes the list.
    ASSERT_EQ(Recipe().Components, ItemList{Stack("plum", 2)});
    EXPECT_EQ(Recipe().Components[0].Count(), 2);
}

TEST_F(Upgrades, EachDescribesItsChange) {
    Start({faster, more, dearer, R"({ "is": "UpgradeIncreasePrice", "Items": ["tart", "plum"], "Add": 3 })",
           R"({ "is": "UpgradeModifyRecipeComponents",
                "mods": [ { "RecipeForItem": "tart", "RecipeDelta": { "plum": -2, "lard": 1 } } ] })"});
    std::vector<std::string> figures;
    for (const auto& pack : Oven().Upgrades) {
        UpgradeData::Description description = pack.Upgrade->GetDescription();
        figures.push_back(description.Text);
        // Figures in brackets belong to subicons. With two items the price effect puts +3 in the
        // main text and leaves both icons blank; with a single item the figure stands on the icon.
        for (const auto& subicon : description.Subicons) figures.back() += "[" + subicon.Text + "]";
    }
    EXPECT_THAT(figures, testing::ElementsAre("[-50%]", "[+2]", "[+50%]", "+3[][]", "[-2][+1]"));
}

TEST_F(Upgrades, MistakesInTheDataAreLoggedAndPassedOver) {
    Start({R"({ "is": "UpgradeMultiplyRecipeTime", "TimeMultiplier": 0 })",
           R"({ "is": "UpgradeIncraseProduceCount", "ProduceChanges": { "tart": 1, "plum": 1 } })"});
    Take(0);
    EXPECT_TRUE(TookOneError("time multiplier"));
    EXPECT_EQ(Recipe().Time, 5);
    Take(1);
    EXPECT_TRUE(TookOneError("Recipe for item plum not found in oven"));
    // The part for tart takes effect although plum has no recipe: 1 + 1 = 2.
    EXPECT_EQ(Recipe().Item.Count(), 2);

    Find("oven").Destroy();
    // Whatever the destruction logs is collected as well.
    TakeErrors();
}

}
