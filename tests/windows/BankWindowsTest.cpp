/*
 * Runs the bank and the special offer against a store that only notes what it is asked to sell.
 * Goods and Good register the bundles, Begin then starts the player with both windows and that
 * store, and the tests tap rows, tabs and buttons and read the texts back. AwaitOffer waits for an
 * offer to become active, after which its window may open by itself. What reaches the store is
 * recorded together with the windows open at that moment, so one comparison shows both the
 * purchase and whether the window had closed.
 */
#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "economy/pricing/Payment.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Text.h"
#include "services/BankTest.h"
#include "services/bank/SpecialOffers.h"
#include "services/store/IAPWrapper.h"
#include "support/TestInterface.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"
#include "windows/bank/UIBank.h"
#include "windows/offers/UISuperOfferInterface.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Names are joined without a separator: one window gives its bare name, none gives an empty text.
static std::string Open() {
    std::string names;
    for (const std::string& name : TestInterface::OpenWindows()) names += name;
    return names;
}

// Notes what it is asked for, and over which window.
class AskedStore : public IAPWrapper {
    OBJECT(AskedStore, IAPWrapper)
public:
    // Static, because the game makes the store from its name in the JSON and the tests hold no
    // object to ask.
    static inline std::vector<std::string> asked;

    // Keeps the part of the sku before the first dot and adds the open windows. "gems3" alone
    // means that none was open; with the bank still up it would read "gems3UIBank".
    void Buy(std::string_view sku) override { asked.push_back(Format("{0}{1}", Split(sku, '.')[0], Open())); }
    // Does nothing, so the callback is not called and no answer comes from a real store.
    void ReInitWrapper(Callback<>) override {}
};
FIELDS(AskedStore)

namespace {

class BankWindows : public BankTest {
protected:
    // Number i costs i and holds i gems, also on the page of coins. The amount in a row therefore
    // tells which bundle it shows, and Rows can be compared with a text such as "123".
    void Goods(std::string_view page, int count) {
        for (int i = 1; i <= count; ++i)
            Good(Format("{0}{1}", page, i), i,
                 Format(R"("Page": "{0}", "Image": "bank/pictures/gems_pouch", "Sticker": "bank/stickers/Popular",
                           "BundleContent": [ { "Item": { "item": "gems", "count": {1} } } ])",
                        page, i));
    }
    // The bundles have to be registered before this, as the tests do. Without an offer the list of
    // offers is empty.
    void Begin(std::string_view offer = "") {
        Start(TestInterface::With(R"({ "use": "windows/Bank" }, { "use": "windows/Offer" })",
                                  R"({ "use": "offers/DisplayButton" })") +
              Format(R"(, { "parts": ["AskedStore"] }, { "specialOffers": { "Offers": [ {0} ] } })", offer));
        TestInterface::Settle();
    }
    static std::string OfferOf(std::string_view tag, std::string_view members = "") {
        // All four spending groups lead to the same tag, so the offer does not depend on the group
        // the player falls into. "full" is the bundle whose price is shown as the old one.
        return Format(R"({ "BaseTag": "full", "MaxBuyCount": 1, "BundleBySpendingTag": { "Values": [
            { "Filter": { "SpendingMask": ["Unknown", "NotSpend", "WillSpend", "IsPaying"] }, "Tag": "{0}" } ] }, {1} })",
                      tag, members);
    }
    static void AwaitOffer() {
        ASSERT_TRUE(RunUntil(SpecialOffers::IsActive));
        TestInterface::Settle();
    }

    // What each row shows; a blank one is "-".
    static std::string Rows() {
        std::string rows;
        // An inactive row is skipped altogether, while an active one with a hidden face counts as
        // blank.
        for (SceneObject* row : WidgetAt("Bank/rows/list").Children())
            if (row->IsActive())
                rows += row->FindChild("face")->IsActive() ? TextIn(*row, "face/content/count/amount") : "-";
        return rows;
    }
    static std::string TextIn(const SceneObject& row, std::string_view path) {
        return row.FindChild(path)->GetComponent<Text>()->GetText();
    }
};

TEST_F(BankWindows, RowsComeOneAfterTheOtherAndSellNothingBefore) {
    Goods("gems", 9);
    Goods("coins", 3);
    Begin();
    GUIController::ShowBank(Item::GemID());
    EXPECT_EQ(Rows(), "---------");
    // The first row needs one frame; the loop below times the other eight.
    Frames();
    EXPECT_EQ(Rows(), "1--------");

    // Much shorter than most of the waits, so that each can be measured to about one frame.
    constexpr double frame = 0.005;
    double last = Clock::Now();
    // The gap jumps to 0.11 s after the second row, then shrinks by 0.02 each time until a row
    // comes with every frame.
    for (double wait : {frame, 0.11, 0.09, 0.07, 0.05, 0.03, 0.01, frame}) {
        const std::string before = Rows();
        while (Rows() == before) Frames(1, frame);
        EXPECT_NEAR(Clock::Now() - last, wait, frame * 1.1) << before;
        last = Clock::Now();
    }

    // The rows of the page before are blank at once, and so is a page that is left half filled.
    for (const char* tab : {"coins", "gems", "coins"}) {
        TapWidget(Format("Bank/tabs/{0}", tab));
        // The third row is tapped right after the switch, while it is still blank, so the store
        // must not hear of it.
        TapWidget(*WidgetAt("Bank/rows/list").Children()[2]);
    }
    EXPECT_THAT(AskedStore::asked, IsEmpty());
    RunFor(1);
    EXPECT_EQ(Rows(), "123");
    for (SceneObject* row : WidgetAt("Bank/rows/list").Children()) {
        // Rows are used again for other pages. After three quick switches a picture or sticker of
        // an earlier page must not be left under the new one.
        EXPECT_LE(row->FindChild("face/content/picture")->Children().size(), 1u);
        EXPECT_LE(row->FindChild("face/badge")->Children().size(), 1u);
    }

    TapWidget(*WidgetAt("Bank/rows/list").Children()[2]);
    EXPECT_THAT(AskedStore::asked, ElementsAre("coins3"));  // over no window
    // A missing bundle has to end in a reported error, not in a request to the store.
    UIBank::Buy(nullptr);
    EXPECT_TRUE(TookOneError("Bundle do not exists"));
}

TEST_F(BankWindows, WhatCannotBeBoughtTellsItAndIsNotAskedFor) {
    // The limits decide when a bundle counts as owned: gems1 after one purchase through its capped
    // level, gems2 after two, since 10 and 10 percent reach the maximum of 20.
    Data("settings/VIP.json", R"({
        "Bonuses": [ { "is": "BonusAbility", "name": "seeds" },
                     { "is": "DecorBonusAbility", "name": "crops", "singleDecorPercent": 10, "maxPercent": 20 } ],
        "Settings": [
            { "BoosterType": "FreeSeeds", "containedInBundles": ["gems1"], "Bonuses": ["seeds"], "cappedLevel": true },
            { "BoosterType": "ReducePlantsTime", "containedInBundles": ["gems2"], "Bonuses": ["crops"] } ] })");
    Goods("gems", 4);
    Begin();
    The("gems4").CanPurchase = false;
    GUIController::ShowBank(Item::GemID());
    RunFor(1);
    // Asks for the children anew on each call, so rows changed by a refresh are seen too.
    auto rows = [] { return WidgetAt("Bank/rows/list").Children(); };
    // Joins the labels of whichever look is active, so a row that showed two at once would be
    // noticed.
    auto terms = [&] {
        std::string all;
        for (const SceneObject* row : rows())
            for (const char* look : {"price", "owned", "notForSale"})
                if (row->FindChild("face/content")->FindChild(look)->IsActive())
                    all += TextIn(*row, Format("face/content/{0}/label", look)) + " ";
        return all;
    };
    EXPECT_EQ(terms(), "1 $ 2 $ 3 $ Not now ");

    // The store answers while the bank is open, and tells of earlier purchases.
    for (const char* tag : {"gems1", "gems2", "gems2"}) VirtualGood::OnGlobalPurchased(The(tag));
    The("gems3").SetPriceText("4 €");
    // Tells the open bank to read prices and ownership again; the rows have to change without
    // being reopened.
    IAPWrapper::OnEveryLoad();
    EXPECT_EQ(terms(), "Yours Yours 4 € Not now ");
    // The row that can be bought comes last, because buying closes the bank and the other taps
    // need it open.
    for (int row : {0, 1, 3, 2}) TapWidget(*rows()[size_t(row)]);
    EXPECT_THAT(AskedStore::asked, ElementsAre("gems3"));
}

TEST_F(BankWindows, TheStickerStaysOverAllPagesUntilTheBankCloses) {
    Goods("gems", 1);
    Goods("coins", 1);
    Begin();
    // The second argument asks for the sticker. It has to last through a change of page but not
    // into the next opening.
    GUIManager::GetWindow<UIBank>()->Open(Item::GemID(), true);
    RunFor(0.5);
    EXPECT_TRUE(FindWidget("Bank/noAds"));
    TapWidget("Bank/tabs/coins");
    RunFor(0.5);
    EXPECT_TRUE(FindWidget("Bank/noAds"));
    TapWidget("Bank/close");
    TestInterface::Settle();
    GUIController::ShowBank(Item::CoinID());
    RunFor(0.5);
    EXPECT_EQ(Rows(), "1");
    EXPECT_FALSE(FindWidget("Bank/noAds"));
}

TEST_F(BankWindows, OnlyAPaymentThatTheOfferServesIsTurnedToIt) {
    Good("full", 2);
    Good("offered", 1);
    Begin(OfferOf("offered"));
    AwaitOffer();
    // Three ways to ask for gems, with the same signature. Only the one that comes from a payment
    // may be turned to the offer.
    const std::pair<void (*)(int), std::string> requests[] = {{Payment::ShowBank, "UISuperOfferInterface"},
                                                              {GUIController::ShowBank, "UIBank"},
                                                              {UIBank::ShowBankPage, "UIBank"}};
    for (const auto& [request, window] : requests) {
        // The offer opens its window by itself, so the screen is cleared before each request.
        GUIManager::CloseAllWindows();
        request(Item::GemID());
        EXPECT_EQ(Open(), window);
    }
    // The offer does not serve coins, so even a payment goes on to the bank.
    Payment::ShowBank(Item::CoinID());
    EXPECT_EQ(Open(), "UIBank");
}

TEST_F(BankWindows, AnOfferWithoutABundleLeavesTheBankToAnswer) {
    // No bundle is registered under this tag: the offer becomes active but has nothing to show.
    Begin(OfferOf("unknown"));
    AwaitOffer();
    EXPECT_EQ(Open(), "");
    Payment::ShowBank(Item::GemID());
    EXPECT_EQ(Open(), "UIBank");
    // Buying without a bundle has to report an error.
    GUIManager::GetWindow<UISuperOfferInterface>()->BuyOffer();
    EXPECT_TRUE(TookOneError("offer is null"));
}

// "offer_baker_first" has a look of its own, with a place for what stands apart.
struct Look {
    std::string_view tag, content;
    // Whether "full" exists. Without it there is no old price to compare with, so neither that
    // price nor the percentage is shown.
    bool hasBase;
    // Texts of the labels that are present, each followed by a space; a label that is absent adds
    // nothing.
    std::string_view prices, apart;
    std::vector<std::string> tiles;
};
class OfferLook : public BankWindows, public testing::WithParamInterface<Look> {};

TEST_P(OfferLook, ShowsWhatThereIs) {
    const Look& look = GetParam();
    Data("settings/VIP.json", R"({ "Settings": [{ "BoosterType": "ReduceRecipeTime",
                                                  "containedInBundles": ["offer_baker_first"] }] })");
    // The old price is 4 and the offer costs 1, so (4 - 1) / 4 gives the 75 percent of the sale
    // label.
    if (look.hasBase) Good("full", 4);
    Good(look.tag, 1, Format(R"("BundleContent": [ {0} ])", look.content));
    Begin(OfferOf(look.tag));
    AwaitOffer();
    auto shown = [](std::string_view path) { return FindWidget(path) ? TextOf(path) + " " : ""; };
    EXPECT_EQ(shown("Offer/oldPrice") + shown("Offer/sale/percent") + shown("Offer/buy/label"), look.prices);
    EXPECT_EQ(shown("Offer/apart/count"), look.apart);
    std::vector<std::string> tiles;
    for (SceneObject* tile : WidgetAt("Offer/tiles").Children())
        if (tile->IsActive()) tiles.push_back(TextIn(*tile, "label"));
    EXPECT_EQ(tiles, look.tiles);

    TapWidget("Offer/buy");
    // The bare tag, with no window name behind it, shows that the offer closed before the store
    // was asked.
    EXPECT_THAT(AskedStore::asked, ElementsAre(look.tag));
}

constexpr std::string_view twoGoods = R"({ "Item": { "item": "gems", "count": 5 } },
                                         { "Item": { "item": "coins", "count": 7 } })";
// The third case sets the first good apart, so 5 leaves the tiles and 7 stays. The last has no
// goods, and both places must stay empty instead of failing.
INSTANTIATE_TEST_SUITE_P(Bundles, OfferLook,
                         testing::Values(Look{"plain", twoGoods, true, "4 $ −75% 1 $ ", "", {"5", "7"}},
                                         Look{"plain", twoGoods, false, "1 $ ", "", {"5", "7"}},
                                         Look{"offer_baker_first", twoGoods, true, "4 $ −75% 1 $ ", "5 ", {"7"}},
                                         Look{"offer_baker_first", "", true, "4 $ −75% 1 $ ", "", {}}));

TEST_F(BankWindows, TheButtonCountsMinutesAndAtTheEndSeconds) {
    Good("full", 2);
    Good("offered", 1);
    // Five seconds more than the first moment checked, which leaves time for the window to open.
    Begin(OfferOf("offered", R"("OfferTime": 705)"));
    EXPECT_FALSE(FindWidget("DisplayButton"));
    AwaitOffer();
    EXPECT_EQ(Open(), "UISuperOfferInterface");
    // Runs until exactly this many seconds are left. It cannot go back, so the calls have to count
    // down.
    auto awaitLeft = [](int64_t seconds) {
        ASSERT_TRUE(RunUntil([&] { return SpecialOffers::Timeout() - Clocks::Time() == seconds; }));
    };
    auto& timer = WidgetAt<Text>("DisplayButton/timer/label");
    const auto& sparks = WidgetAt<ParticleSystem>("DisplayButton/sparks");
    awaitLeft(700);
    const Color normal = timer.GetColor();
    // 700 s are 11 minutes and 40 seconds; the rest is dropped, not rounded up.
    EXPECT_EQ(timer.GetText(), "11m");
    EXPECT_EQ(sparks.ParticleCount(), 0);

    // Jumps from 700 to about 602 s, and the last two seconds are run normally.
    Skip(98);
    awaitLeft(600);
    EXPECT_EQ(timer.GetText(), "10m");
    // The label has to follow the language at once, without waiting for the next second.
    Language::SwitchLanguage(LanguageCode::RU);
    EXPECT_EQ(timer.GetText(), "10 мин");
    Language::SwitchLanguage(LanguageCode::EN);
    // One second below ten minutes the label changes its form: 599 is 9 times 60 plus 59. Colour
    // and sparks change at the same step.
    awaitLeft(599);
    EXPECT_EQ(timer.GetText(), "9m 59s");
    EXPECT_NE(timer.GetColor(), normal);
    EXPECT_EQ(sparks.ParticleCount(), 3);

    // Both go with it: a tap in the second after would ask for nothing.
    Skip(600);
    ASSERT_TRUE(RunUntil([] { return !SpecialOffers::IsActive(); }));
    EXPECT_FALSE(FindWidget("DisplayButton"));
    EXPECT_EQ(Open(), "");
}

}
