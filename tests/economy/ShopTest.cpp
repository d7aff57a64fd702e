/*
 * Tests what the shop lets a player buy, at what price, and which news a level brings. A kind
 * carries shop packs with a level, a limit and a price; ComponentShopData picks among them, ExShop
 * gives the verdict as flags with a message, and NewsReport gathers what changes at one level. The
 * kinds are written before StartPlayer, after which a test sets the level and creates entities to
 * reach the case it wants.
 */
#include "economy/shop/ComponentShopData.h"
#include "economy/shop/ExShop.h"
#include "economy/shop/NewsReport.h"
#include "engine/object/Fields.h"
#include "state/entities/IUnlockable.h"
#include "state/items/ItemData.h"
#include "support/EntityTest.h"

// Stays unrepaired with unlock level 5, so a report for that level finds it among the things to
// unlock.
class LockedAtFive : public EntityBase, public IUnlockable {
    OBJECT(LockedAtFive, EntityBase)
public:
    int GetUnlockLevel() const override { return 5; }
    bool IsRepaired() const override { return false; }
    ItemList GetPrice() const override { return {}; }
};
FIELDS(LockedAtFive)

namespace {

using enum CanBuyResult;

class Shop : public EntityTest {
protected:
    // Takes the inside of a JSON list in packs and the inside of the components object in
    // moreComponents. When the latter is empty a comma is left behind, which the reader has to
    // accept.
    void KindWithPacks(std::string_view path, std::string_view packs, std::string_view moreComponents = "") {
        EntityKind(path,
                   Format(R"({ "components": { "SHOP": { "shopPacks": [ {0} ] }, {1} } })", packs, moreComponents));
    }
    static ComponentShopData& Of(std::string_view kind) { return *Kind(kind).GetData<ComponentShopData>(); }
};

TEST_F(Shop, TellsWhyAKindCannotBeBought) {
    // Room for 2 at first and for 4 from level 5.
    constexpr std::string_view growing = R"({ "maxSelfCount": 2 }, { "level": 5, "maxSelfCount": 4 })";
    struct Case {
        std::string_view packs;
        int level, owned;
        CanBuyResult flags;
        std::string_view message;
    } cases[] = {
        {"", 1, 0, FailNotBuyable, "FailNotBuyable"},
        {R"({ "level": 4 })", 3, 0, FailInsufficientLevel, "FailInsufficientLevel"},
        {growing, 3, 1, Success, "Success"},
        {growing, 3, 2, FailInsufficientLevel | FailLimitReached, "FailInsufficientLevel"},
        {growing, 5, 2, Success, "Success"},
        {growing, 5, 4, FailLimitReached, "FailLimitReached"},
        {R"({ "Parent": "case2", "minParentCount": 1 })", 1, 3, Success, "Success"},
        {R"({ "Parent": "case2", "minParentCount": 2 })", 1, 0, FailNeedParent, "FailNeedParent"},
    };
    // The index becomes the kind's name, so the order of the cases is part of the data. The last
    // two name case2 as Parent, which has one entity by the time they are asked: enough for a
    // minimum of 1, too few for 2.
    for (int i = 0; const Case& c : cases) KindWithPacks(Format("case{0}", i++), c.packs);
    StartPlayer();

    for (int i = 0; const Case& c : cases) {
        std::string kind = Format("case{0}", i++);
        Me().SetLevel(c.level);
        for (int n = 0; n < c.owned; ++n) Create(kind);
        CanBuyInfo answer = ExShop::CanBuy(&Kind(kind));
        // Flags combine while the message names a single reason: at level 3 with 2 owned both
        // level and limit fail, and the level is what the player is told.
        EXPECT_EQ(answer.Type, c.flags) << kind;
        EXPECT_EQ(answer.Message, c.message) << kind;
    }
    // Questions about a kind without packs still get an answer, -1 for the level and a price in
    // coins; a null kind gives a price with count 0.
    EXPECT_EQ(ExShop::GetMinLevel(&Kind("case0")), -1);
    EXPECT_EQ(ExShop::Price(&Kind("case0")).Id(), Item::CoinID());
    EXPECT_EQ(ExShop::Price(nullptr).Count(), 0);
}

TEST_F(Shop, PriceLimitAndSalePriceEachCountDifferently) {
    KindWithPacks("hut", R"({ "maxSelfCount": 1, "Item": { "item": "coins", "count": 10 } },
                            { "maxSelfCount": 2, "Item": { "item": "coins", "count": 20 } },
                            { "maxSelfCount": 4, "Item": { "item": "coins", "count": 40 } })");
    StartPlayer();
    Create("hut");
    Create("hut").SetTemporary(true);
    Entities().AddEntityInStorage(Create("hut"), true);

    // 20 is the price of a second hut. If the temporary or the stored one counted here, the pack
    // at 40 would be chosen.
    EXPECT_EQ(Of("hut").GetPrice().Count(), 20);
    EXPECT_EQ(Of("hut").SellPrice().Count(), 20);
    EXPECT_EQ(Of("hut").GetMaximum(), 4);

    Entities().AddEntityInStorage(Create("hut"), true);
    EXPECT_EQ(Of("hut").GetPrice().Count(), 20);
    // The limit does count them: 1 placed, 1 temporary and 2 stored fill the 4.
    EXPECT_EQ(Of("hut").CanBuy().Type, FailLimitReached);
}

TEST_F(Shop, ChoosesAmongPacksByLevelRoomAndPopulation) {
    KindWithPacks("hut", R"({ "maxSelfCount": 1 }, { "level": 2 }, { "level": 3, "PopulationRequired": 9 })");
    StartPlayer();
    const auto& packs = Of("hut").ShopPacks();

    EXPECT_EQ(Of("hut").GetPack(1, 0, 0), packs[0].Get());
    EXPECT_EQ(Of("hut").GetPack(2, 0, 0), packs[1].Get()) << "no limit comes before every limit";
    EXPECT_EQ(Of("hut").GetPack(1, 1, 0), packs[0].Get()) << "a full pack still names the price";
    // Level 3 would open the third pack, but the population falls short of its 9, so the second is
    // the last that fits.
    EXPECT_EQ(Of("hut").GetPackLast(3, 8, 0), packs[1].Get());
    // Looks for the nearest pack above the given level: 2 follows 1, and nothing follows 3.
    EXPECT_EQ(Of("hut").GetPackClosest(1), packs[1].Get());
    EXPECT_EQ(Of("hut").GetPackClosest(3), nullptr);
}

void RefuseAll(EntityData&, bool& canBuy, std::string& message) { canBuy = false, message = "closed"; }

TEST_F(Shop, AVetoGivesItsOwnMessage) {
    // An empty pack sets neither level nor limit, so the refusal can come from the veto alone.
    KindWithPacks("hut", "{}");
    StartPlayer();
    ComponentShopData::OnCanBuy.Add<&RefuseAll>();
    EXPECT_EQ(Of("hut").CanBuy().Type, FailCustom);
    EXPECT_EQ(Of("hut").CanBuy().Message, "closed");
}

// Bound to one level, so that the report for level 6 stays empty.
bool RuinsOpenAtFive(EntityBase& entity, int level) { return entity.Name() == "ruin" && level == 5; }

TEST_F(Shop, ALevelsNewsListWhatOpensAtExactlyThatLevel) {
    int tart = ItemKind("tart", "goods", R"("Level": 5)");
    // The lists below are compared whole, so other entity kinds must be out of the way. This has
    // to come before the test writes its own.
    HideData("tables/entities");
    // Lying in one folder gives hut and villa the same category, which oven does not share.
    Data("tables/entities/homes/_folder.json", "{}");
    KindWithPacks("homes/hut", R"({ "maxSelfCount": 2 }, { "level": 5, "maxSelfCount": 4 })");
    KindWithPacks("homes/villa", R"({ "level": 5 })");
    // The recipe says 3, yet tart is news at 5, the level of both the item and the oven.
    KindWithPacks("oven", R"({ "level": 5 })", R"("JOB": { "RecipeList": [ { "Item": "tart", "Level": 3 } ] })");
    KindWithPacks("later", R"({ "level": 9 })", R"("JOB": { "RecipeList": [ { "Item": "tart" } ] })");
    EntityKind("gate", R"({ "behaviour": "LockedAtFive" })");
    EntityKind("ruin", "{}");
    StartPlayer();
    EntityBase &ruin = Create("ruin"), &gate = Create("gate");
    // The handler accepts this second ruin as well, but the report names just the first.
    Create("ruin");
    NewsReport::OnRepairOpens.Add<&RuinsOpenAtFive>();
    EXPECT_FALSE(NewsReport::IsNewEntity(&Kind("villa")));

    NewsReport& report = NewsReport::CreateReport(5);
    EXPECT_EQ(report.NewEntities, (std::vector<Ref<EntityData>>{&Kind("villa"), &Kind("oven")}));
    EXPECT_EQ(report.NewReceipes, std::vector<Ref<ItemData>>{Item(tart, 1).Data()});
    EXPECT_EQ(report.Unlocked, (std::vector<Ref<EntityBase>>{&gate, &ruin}));
    ASSERT_EQ(report.IncreasedCapacity.size(), 1u);
    // The limit goes from 2 to 4 at level 5, a gain of 2, and that is enough for hut to count as
    // new.
    EXPECT_EQ(report.IncreasedCapacity[0].Count, 2);
    EXPECT_TRUE(NewsReport::IsNewEntity(&Kind("hut")));

    // Taking one category off the news removes villa along with hut and leaves oven.
    report.RemoveFromNews(Kind("hut").Category());
    EXPECT_FALSE(NewsReport::IsNewEntity(&Kind("hut")) || NewsReport::IsNewEntity(&Kind("villa")));
    EXPECT_TRUE(NewsReport::IsNewEntity(&Kind("oven")));

    NewsReport& next = NewsReport::CreateReport(6);
    EXPECT_TRUE(next.NewEntities.empty() && next.NewReceipes.empty() && next.IncreasedCapacity.empty() &&
                next.Unlocked.empty());
}

}
