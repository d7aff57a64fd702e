#include "BankTest.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "services/bank/BundleDataBilling.h"

using testing::ElementsAre;

namespace {

class Catalogue : public BankTest {
protected:
    static void NoteValidated(const std::string& tag, float price, const std::string& currency) {
        heard.push_back(Format("{0} {1} {2}", tag, price, currency));
    }
    static void NotePoint(int point) { heard.push_back(ToText(point)); }
};
using Purchases = Catalogue;

TEST_F(Catalogue, ABundleGivesItsFirstAvailableLinesWhateverTheStorageHolds) {
    AuthorQuest();
    Good("box", 1, R"("MaxItems": 2, "BundleContent": [
        { "Item": { "item": "gems", "count": 7 }, "QuestsRequired": ["far"] },
        { "Item": { "item": "bread", "count": "C + L / 2" } },
        { "Item": { "item": "coins", "count": 3 } } ])");
    Good("box", 2);
    Start();
    Me().SetLevel(5);
    Give("bread", 100);
    auto holdings = [] { return std::array{Count("gems"), Count("bread"), Count("coins")}; };

    EXPECT_EQ(The("box").Amount(), 7);
    EXPECT_TRUE(The("box").Contains(ItemId("gems")));
    EXPECT_FALSE(The("box").Contains(ItemId("wheat")));
    VirtualGood::Purchase(Sku("box"));
    EXPECT_THAT(holdings(), ElementsAre(0, 202, 3));

    QuestManager::Current()->MarkComplete(QuestDatabase::Instance()["far"]);
    VirtualGood::Purchase(Sku("box"));
    EXPECT_THAT(holdings(), ElementsAre(7, 406, 3));
}

TEST_F(Catalogue, TheDeviceRemembersWhatWasBought) {
    Good("a", 0.99);
    Good("empty", 4.5, "");
    Start();
    EXPECT_EQ(BankBundles::BuyCount(), 0);
    for (auto tag : {"a", "unknown", "empty"}) VirtualGood::Purchase(Sku(tag));
    EXPECT_TRUE(TookOneError("Not found good for " + Sku("unknown")));
    BankBundles::AddBuy("withdrawn");

    Restart();
    EXPECT_EQ(BankBundles::Buyed(), Format("{0} {1} withdrawn", Sku("a"), Sku("empty")));
    EXPECT_THAT(CurrentBundle::FullInfo(), testing::HasSubstr("\r\nIAP: amo: 5 pcs: 3\r\n"));
}

TEST_F(Catalogue, EachPlatformHasItsLinkToTheStore) {
    Data("settings/BuildSettings.json", R"({ "Identifier": "a.b" })");
    Data("settings/ServerConfig.json", R"({ "forumURL": "https://forum.example" })");
    Data("settings/BundleManager.json", R"({ "Bundles": [
        { "BundleName": "a.b", "Platform": "IOS", "Data": [ { "is": "BundleDataBilling", "MarketKey": "42" } ] } ] })");
    StartEngine();
    EXPECT_THAT(BundleDataBilling::StoreAppLink(), testing::EndsWith("/id42"));
    for (auto [platform, link] : {std::pair{PlatformType::AMAZON, "amzn://apps/android?p=a.b"},
                                  {PlatformType::WEB, "https://forum.example"},
                                  {PlatformType::BAZAAR, "bazaar://details?id=a.b"},
                                  {PlatformType::SAMSUNG, "market://details?id=a.b"}})
        EXPECT_EQ(BundleDataBilling::StoreAppLink(platform), link);
}

TEST_F(Purchases, TheLifetimeValueSumsRoundedAuthoredPricesAndTellsEachPointOnce) {
    Good("half", 0.5);
    Good("four", 4.5);
    Good("five", 4.99);
    Start();
    PlayerValue::OnPurchaseValidated.Add<&Catalogue::NoteValidated>();
    PlayerValue::OnValueReached.Add<&Catalogue::NotePoint>();

    Register("half", 0, "");
    EXPECT_THAT(Heard(), ElementsAre("half 0.5 $"));
    Register("four", 0.99f);
    EXPECT_THAT(Heard(), ElementsAre("four 0.99 EUR", "1", "2", "3"));
    Register("five", 0.99f);
    EXPECT_THAT(Heard(), ElementsAre("five 0.99 EUR", "5", "8"));
    Register("unknown", 300);
    EXPECT_THAT(Heard(), ElementsAre(Sku("unknown") + " 300 EUR", "10"));

    EXPECT_EQ(Value().CrudeLTV(), 10);
    EXPECT_EQ(Value().GetBuyCount(), 4);
    EXPECT_EQ(Value().GetBuySum(), 30198);
    EXPECT_EQ(Value().GetBuySum("five"), 99);
}

TEST_F(Purchases, APayerCountsFiveTimesAndIsSavedWithoutHisReceipt) {
    Data("templates/sections/PlayerValue.json", R"({ "playerValue": { "willPay": "WillSpend",
        "whaleDefiner": "S + L", "gemStoringNorm": "SP - L", "coinStoringNorm": "2 * L" } })");
    Good("a", 1.99);
    Start();
    Me().SetLevel(12);
    Give("gems", 50);
    Give("coins", 5);
    Items().RemoveItem(Stack("gems", 10));
    EXPECT_EQ(Value().SpendingPower(), 52);
    EXPECT_EQ(Value().Spending(), SpendingType::WillSpend);
    EXPECT_EQ(SavedSection("ltv").ToJson(), R"({"ltv":0.0,"gem":40.0})");

    Register("a", 2.5);
    Restart();
    EXPECT_EQ(Value().Spending(), SpendingType::IsPaying);
    EXPECT_EQ(ToText(Value().SpendingCategory()), "PayingCustomer");
    EXPECT_EQ(Value().GemStoringNorm(), 5 * 52 - 12);
    EXPECT_EQ(Value().CoinStoringNorm(), 24);
    EXPECT_EQ(SavedSection("ltv").ToJson(),
              Format(R"({"ltv":2.0,"gem":40.0,"iaps":[{"id":"t","pack":"a","iso":"EUR","price":2.5,"st":1,)"
                     R"("dt":0,"pn":"{0}","tk":"","tm":""}]})",
                     Sku("a")));
}

TEST_F(Purchases, GemsGainedDuringAVisitCountAtHomeToo) {
    Start();
    VisitFriend();
    Give("gems", 5);
    ReturnHome();
    EXPECT_EQ(SavedSection("ltv").Get("gem", 0), 5);
}

TEST_F(Purchases, AnotherProfileHasItsOwnRecordsHoweverOdd) {
    Good("a", 1);
    Start();
    Register("a");
    LoadWith({{"lvl", "7"}, {"ltv", R"({"ltv":"much","iaps":[ 5, {"pack":"a","st":99,"dt":9,"r":"x"},
        {"pack":"a","st":2,"dt":7,"price":1e300}, {"pack":"b","st":3,"dt":8,"price":1e38} ]})"}});
    EXPECT_FALSE(Value().isPaying());
    EXPECT_EQ(Value().GetBuyCount("a"), 1);
    EXPECT_EQ(Value().GetLastBuy("a"), 7);
    EXPECT_EQ(Value().GetBuySum(), INT_MAX);
    JsonObject saved = SavedSection("ltv");
    EXPECT_EQ(saved.Get("gem", 0), 14);
    EXPECT_THAT(saved.GetArray("iaps")[0].ToJson(), testing::StartsWith(R"({"r":"x","id":"","pack":"a","iso":"USD")"));
    EXPECT_EQ(saved.GetArray("iaps")[2]["st"].As<int>(), 0);

    Register("a");
    LoadWith({{"ltv", ""}});
    EXPECT_EQ(SavedSection("ltv").ToJson(), R"({"ltv":0.0,"gem":0.0})");
}

}
