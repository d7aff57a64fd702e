/*
 * Runs Payment against a player who holds 1 wheat, 3 milk and 5 gems, and checks both what the
 * caller is told and what leaves the stock. A test calls Pay or PurchaseShortage, Counter turns
 * the requests and outcomes it hears into lines of text, and the test answers as the player
 * through the confirm or close that Counter kept. The lines stand in the order the calls came, so
 * comparing them also checks the order. Missing wheat costs 2 gems apiece, since its basic price
 * of 20 goes through V / 10.
 */
#include "economy/pricing/Payment.h"

#include "support/PlayerTest.h"

using testing::ElementsAre;

namespace {

// Stands where the caller and the windows would, and writes down what reaches it.
class Counter : public Object {
public:
    Counter() {
        Payment::OnConfirmationRequested.Add<&Counter::Ask>(this);
        Payment::OnHelpRequested.Add<&Counter::AskForHelp>(this);
        Payment::OnBankWindowRequested.Add<&Counter::OpenBank>(this);
    }
    // Empties the story as it hands it over, so a check sees just what came since the previous
    // one.
    std::vector<std::string> Take() { return std::exchange(story, {}); }

    const Callback<> accepted{this, [this] { story.push_back("accepted"); }};
    const Callback<> declined{this, [this] { story.push_back("declined"); }};
    // The answers offered by the latest request. They are kept after use, so a test can confirm
    // the same offer twice.
    Callback<> confirm, close;

private:
    void Ask(const ItemList& missing, Callback<> onAccept, Callback<> onDecline, const Item& price) {
        for (const Item& item : missing) story.push_back(Format("{0} {1}", item.Count(), item.Name()));
        story.push_back(Format("for {0} {1}", price.Count(), price.Name()));
        confirm = onAccept;
        close = onDecline;
    }
    // Writes the target's id first and then goes on as Ask, so a help request also leaves confirm
    // and close ready to be called.
    void AskForHelp(const ItemList& missing, Callback<> onAccept, Callback<> onDecline, const Item& price, SceneObject*,
                    const std::string& id) {
        story.push_back("help " + id);
        Ask(missing, onAccept, onDecline, price);
    }
    void OpenBank(int currency) { story.push_back("bank " + Item(currency, 0).Name()); }

    std::vector<std::string> story;
};

class Paying : public PlayerTest {
protected:
    Paying() {
        ItemKind("wheat", "crops", R"("BasicPrice": 20)");
        ItemKind("milk");
        ItemKind("token", "currencies", R"("BasicPrice": 1)");
        StartPlayer(R"({ "parts": [ { "is": "GamePricing", "CoinToGems": [ { "Expression": "V / 10" } ] } ] })");
        Give("wheat", 1);
        Give("milk", 3);
        Give("gems", 5);
    }
    void Pay(const ItemList& items) { Payment::Pay(items, counter.accepted, counter.declined); }
    static std::array<double, 3> Held() { return {Count("wheat"), Count("milk"), Count("gems")}; }

    // Constructed before the body of the fixture's constructor, so it is already listening while
    // StartPlayer runs.
    Counter counter;
};

}

TEST_F(Paying, TakesWhatIsThereAndSendsToTheBankForTheLastMissingCurrency) {
    Give("coins", 10);
    Pay({Stack("coins", 10), Stack("milk", 1)});
    EXPECT_THAT(counter.Take(), ElementsAre("accepted"));
    // The price came wholly from stock, and DidPaid tells of purchases.
    EXPECT_FALSE(Payment::DidPaid());

    // One gem, one coin and one wheat are missing. Coins, the later currency in the list, decide
    // the bank window; no dialog opens and nothing is taken.
    Pay({Stack("gems", 6), Stack("coins", 1), Stack("wheat", 2)});
    EXPECT_THAT(counter.Take(), ElementsAre("bank coins", "declined"));
    EXPECT_THAT(Held(), ElementsAre(1, 2, 5));
}

TEST_F(Paying, AShortageIsBoughtOnlyOnceThePlayerAgrees) {
    ItemList price{Stack("wheat", 3), Stack("milk", 2)};
    // With 1 wheat in stock 2 are left to buy: 2 * 20 / 10 = 4 gems.
    Pay(price);
    counter.close();
    EXPECT_THAT(counter.Take(), ElementsAre("2 wheat", "for 4 gems", "declined"));
    EXPECT_THAT(Held(), ElementsAre(1, 3, 5));

    Pay(price);
    price[1].SetCount(3);  // what was offered holds
    counter.confirm();
    EXPECT_THAT(counter.Take(), ElementsAre("2 wheat", "for 4 gems", "accepted"));
    // Milk falls by the 2 of the offer, not by the 3 set afterwards.
    EXPECT_THAT(Held(), ElementsAre(0, 1, 1));

    // The final false leaves out the dialog. Three missing wheat would cost 6 gems against 1 held,
    // so the bank is asked for at once.
    Payment::Pay(price, counter.accepted, counter.declined, nullptr, false);
    EXPECT_THAT(counter.Take(), ElementsAre("bank gems", "declined"));
    EXPECT_THAT(Held(), ElementsAre(0, 1, 1));
}

TEST_F(Paying, PremiumCurrencyInThePriceIsOwedOnTopOfTheShortage) {
    // The price itself takes 4 gems and the missing wheat 2 more, so 6 are owed against 5 held.
    // The dialog names just the 2; the whole sum is checked on confirming.
    Pay({Stack("gems", 4), Stack("wheat", 2)});
    counter.confirm();
    EXPECT_THAT(counter.Take(), ElementsAre("1 wheat", "for 2 gems", "bank gems", "declined"));
    EXPECT_THAT(Held(), ElementsAre(1, 3, 5));

    Give("gems", 1);
    // The refused offer still stands, and with 6 gems it goes through.
    counter.confirm();
    EXPECT_THAT(Held(), ElementsAre(0, 3, 0));
}

TEST_F(Paying, NothingIsTakenForSomebodyWhoHasGoneWhileTheDialogWasOpen) {
    auto building = Make<Object>();
    Payment::Pay(Stack("wheat", 2), {building, [] {}});
    // The callback belongs to building, so once that is gone a confirmation must not charge
    // anything.
    building = nullptr;
    counter.confirm();
    EXPECT_THAT(Held(), ElementsAre(1, 3, 5));
}

TEST_F(Paying, BuysOnlyTheShortageEvenOfACurrencyAndIntoAFullStorage) {
    Give("milk", 97);
    ItemList wanted{Stack("milk", 102), Stack("token", 10)};
    Payment::PurchaseShortage(wanted, counter.accepted, counter.declined);
    counter.confirm();
    // Nothing is missing any more, so accepted comes without a dialog. The 102 milk stay, as this
    // call buys but does not spend.
    Payment::PurchaseShortage(wanted, counter.accepted, counter.declined);
    EXPECT_THAT(counter.Take(), ElementsAre("2 milk", "10 token", "for 3 gems", "accepted", "accepted"));
    EXPECT_THAT(Held(), ElementsAre(1, 102, 2));

    // 2 gems are left: two missing wheat would cost 4, and 3 gems are more than there are.
    for (const Item& beyondMeans : {Stack("wheat", 3), Stack("gems", 3)}) {
        Payment::PurchaseShortage(beyondMeans, counter.accepted, counter.declined, nullptr, false);
        EXPECT_THAT(counter.Take(), ElementsAre("bank gems", "declined"));
    }
}

TEST_F(Paying, ARequestForHelpHandsOnTheCallersOwnActions) {
    Payment::Pay({Stack("wheat", 2)}, counter.accepted, counter.declined, nullptr, Payment::HelpTarget{"mill"});
    // Here confirm is the caller's own accepted, so it reports but moves neither wheat nor gems.
    counter.confirm();
    EXPECT_THAT(counter.Take(), ElementsAre("help mill", "1 wheat", "for 2 gems", "accepted"));
    EXPECT_THAT(Held(), ElementsAre(1, 3, 5));
}

TEST_F(Paying, DidPaidLastsHalfASecondFromTheLatestPurchase) {
    // Each round is short of one milk, 4 against 3 and then 5 against 4, so both buy. The second
    // check comes 0.6 s after the first purchase and holds because the second one started the time
    // anew.
    for (int milk : {4, 5}) {
        Payment::PurchaseShortage(Stack("milk", milk), {}, {}, nullptr, false);
        RunFor(0.3);
        EXPECT_TRUE(Payment::DidPaid());
    }
    // 0.3 + 0.25 = 0.55 s since the latest purchase, just past the half second.
    RunFor(0.25);
    EXPECT_FALSE(Payment::DidPaid());
}

TEST_F(Paying, AStorageUpgradeIsPaidHere) {
    Give("coins", 10);
    EXPECT_TRUE(Items().GetStorage("barn").TryUpgrade());
    EXPECT_EQ(Items().GetStorage("barn").StorageLevel(), 1);
    EXPECT_EQ(Count("coins"), 0);
}
