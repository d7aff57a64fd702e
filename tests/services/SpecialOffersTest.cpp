/*
 * Plays through the turns of the special offers: one runs for an hour, a day of pause follows,
 * then another comes. A test names its offers with Offer(), and only then does Open() start the
 * bank with them and set the level. From there Pass() and Restart() move the clock, while the
 * handlers note in heard what begins, goes on and ends. Running() gives the name of the present
 * offer, which has a "+" once the player has paid for something.
 */
#include "services/bank/SpecialOffers.h"
#include "BankTest.h"
#include "camera/InputRestrictions.h"
#include "core/time/Clocks.h"
#include "engine/scene/FrameLoop.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Offers : public BankTest {
protected:
    static constexpr int hour = 3600, day = 86400;

    // Its bundles are its name, and for payers its name with a "+".
    void Offer(std::string name, std::string_view members = R"("MaxBuyCount": 9)") {
        Good(name, 4.99);
        Good(name + "+", 7.5);
        offers += Format(R"({ "BaseTag": "base", "BundleBySpendingTag": { "Values": [
            { "Filter": { "SpendingMask": ["NotSpend"] }, "Tag": "{0}" },
            { "Filter": { "SpendingMask": ["IsPaying"] }, "Tag": "{0}+" } ] }, {1} },)",
                         name, members);
    }
    void Open(int level = 2) {
        Good("base", 9.99);
        Start(Format(R"({ "specialOffers": { "Conditions": { "is": "UnlockConditionLevel", "RequiredLevel": 2 },
            "Offers": [ {0} ] } })",
                     offers));
        // The handlers are added before the level is set, since reaching it is what lets the first
        // offer begin.
        SpecialOffers::OnOfferBegin.Add<&NoteBegin>();
        SpecialOffers::OnOfferRefresh.Add<&NoteRefresh>();
        SpecialOffers::OnOfferEnd.Add<&NoteEnd>();
        Me().SetLevel(level);
        Pass(0);
    }
    // The frames alone take 60 * 0.1 = 6 seconds, so even Pass(0) outlasts the five seconds before
    // a first offer.
    static void Pass(double seconds) { Skip(seconds), Frames(60, 0.1); }
    static void PassOfferAndPause() { Pass(hour), Pass(day); }
    static std::string Running() {
        return std::string(SpecialOffers::Offer() ? SpecialOffers::Offer()->OfferName() : "");
    }
    static void Buy(std::string_view tag) { VirtualGood::Purchase(Sku(tag)), Register(tag); }

private:
    static void NoteBegin(OfferType& offer, int64_t) { heard.push_back(Format("begin {0}", offer.OfferName())); }
    static void NoteRefresh(OfferType& offer, int64_t) { heard.push_back(Format("still {0}", offer.OfferName())); }
    static void NoteEnd(int64_t) { heard.push_back("end"); }

    std::string offers;
};

TEST_F(Offers, TakeTheirTurnsAcrossRestarts) {
    for (auto name : {"a", "b", "c"}) Offer(name);
    // Without a MaxBuyCount it gets no turn: after c comes a.
    Offer("never", "");
    Open();
    const int64_t end = SpecialOffers::Timeout();
    EXPECT_NEAR(end - Clocks::Time(), hour, 2);
    EXPECT_EQ(SavedSection("cdt")["offers"].ToJson(), Format(R"({"o":"a","n":"b","t":{0}})", end));

    Restart(600);
    Pass(hour - 600);
    EXPECT_THAT(Heard(), ElementsAre("begin a", "still a", "end"));
    Restart(day - 60);
    Pass(0);
    EXPECT_EQ(Running(), "");
    Pass(60);
    EXPECT_EQ(Running(), "b");

    const int64_t missed = SpecialOffers::Timeout();
    Heard();
    Restart(2 * day);
    // The offer ended while the game was closed, and the pause is counted from that end. Two days
    // are more than an hour and a day, so the pause is over too and c can begin.
    EXPECT_EQ(SpecialOffers::Timeout(), missed + day);
    Pass(0);
    PassOfferAndPause();
    EXPECT_THAT(Heard(), ElementsAre("end", "begin c", "end", "begin a"));
}

TEST_F(Offers, AClockSetBackHoldsUpNeitherTheirEndNorTheNext) {
    Offer("a");
    Offer("b");
    Open();
    for (bool isClosed : {true, false}) {
        for (int longest : {hour, hour + day}) {
            // With the clock 30 days back, the stored time would lie a month ahead. It must be no
            // further off than an hour while an offer runs, or an hour and a day during the pause.
            if (isClosed) Restart(-30 * day);
            else Pass(-30 * day);
            EXPECT_LE(SpecialOffers::Timeout(), Clocks::Time() + longest);
            Pass(longest);
        }
        EXPECT_EQ(Running(), isClosed ? "b" : "a");
    }
}

TEST_F(Offers, BuyingOneEndsItAtOnceAndOneThatIsUsedUpIsPassedOver) {
    Offer("a");
    Offer("b", R"("MaxBuyCount": 1)");
    Offer("c");
    Open();
    const int64_t end = SpecialOffers::Timeout();
    Pass(600);
    // This purchase makes him a payer, so the running offer turns into a+; buying the bundle a
    // ends it all the same.
    Buy("base");
    EXPECT_EQ(Running(), "a+");
    Buy("a");  // paid for at the same time, and granted after it
    EXPECT_THAT(Heard(), ElementsAre("begin a", "end"));
    // The pause is counted from the planned end, not from the earlier purchase.
    EXPECT_EQ(SpecialOffers::Timeout(), end + day);

    Buy("b");
    Pass(hour + day);
    EXPECT_EQ(Running(), "c+");
    PassOfferAndPause();
    EXPECT_EQ(Running(), "a+");
}

TEST_F(Offers, EndAndStayAwayOnceTheirBoosterCannotRiseAnyMore) {
    Data("settings/VIP.json", R"({ "Bonuses": [ { "is": "BonusAbility", "name": "seeds" } ], "Settings": [
        { "BoosterType": "FreeSeeds", "containedInBundles": ["base", "a", "a+"], "Bonuses": ["seeds"] } ] })");
    Offer("a");
    Offer("b");
    Open();
    EXPECT_EQ(Running(), "a");
    // The booster has a single bonus, which base already gives, so a is passed over from now on
    // and b gets both turns.
    Buy("base");
    EXPECT_EQ(Running(), "");
    PassOfferAndPause();
    EXPECT_EQ(Running(), "b+");
    PassOfferAndPause();
    EXPECT_EQ(Running(), "b+");
}

TEST_F(Offers, WaitForTheirLevelTheirQuestAndAFreeMoment) {
    AuthorQuest();
    Offer("a");
    Offer("b");
    Offer("quest", R"("MaxBuyCount": 1, "QuestsRequired": ["far"])");
    Offer("level", R"("MaxBuyCount": 1, "Level": 3)");
    Open(1);
    InputRestrictions::Block(&Me(), InputRestrictions::Restrictions::UI);
    Me().SetLevel(2);
    Pass(60);
    EXPECT_THAT(Heard(), IsEmpty());
    InputRestrictions::Unblock(&Me());
    // The five seconds count only from the end of the block: nothing after 4, an offer after 6.
    RunFor(4);
    EXPECT_THAT(Heard(), IsEmpty());
    RunFor(2);

    Me().SetLevel(3);
    for (int i = 0; i < 3; ++i) PassOfferAndPause();
    QuestManager::Current()->MarkComplete(QuestDatabase::Instance()["far"]);
    for (int i = 0; i < 3; ++i) PassOfferAndPause();
    // Seven begins are left: the first a, then three turns before and three after the quest is
    // done. Its offer comes only in the fourth turn after that, behind b as in the list.
    std::erase(heard, "end");
    EXPECT_THAT(Heard(),
                ElementsAre("begin a", "begin level", "begin a", "begin b", "begin level", "begin a", "begin b"));
    PassOfferAndPause();
    EXPECT_EQ(Running(), "quest");
}

TEST_F(Offers, GoOnDuringAVisitAndAreToldAgainAfterAPause) {
    Offer("a");
    Offer("b");
    Open();
    FrameLoop::Pause(false);
    // The friend's saved offer b must not take the place of the player's own a.
    VisitFriend({{"lvl", "9"}, {"cdt", R"({"offers":{"o":"b","t":999999999999}})"}});
    EXPECT_THAT(Heard(), ElementsAre("begin a", "still a", "still a"));
    PassOfferAndPause();
    ReturnHome();
    EXPECT_EQ(Running(), "b");
}

TEST_F(Offers, AnotherProfileKeepsNothingOfTheFirst) {
    Offer("a");
    Open(1);
    Me().SetLevel(2);  // an offer is five seconds away
    for (auto [level, saved] :
         {std::pair{"1", "{}"}, {"1", R"({"offers":[1]})"}, {"2", R"({"offers":{"o":"gone","n":5,"t":1e300}})"}}) {
        LoadWith({{"lvl", level}, {"cdt", saved}});
        // These are six seconds, so an offer still awaited from the first profile would have begun
        // by now.
        Pass(0);
        EXPECT_EQ(Running(), "") << saved;
    }
}

TEST_F(Offers, TheDiscountNeedsTwoPrices) {
    Offer("a");
    Open();
    OfferType& offer = *SpecialOffers::Offer();
    // (9.99 - 4.99) / 9.99 is just over 50 percent; below, (8 - 3) / 8 is 62.5 percent and comes
    // out as 62. Where there is no discount to show, the result is -1.
    EXPECT_EQ(offer.SaleAmount(), 50);
    The("a").SetPrice(3);
    for (auto [basePrice, discount] : {std::pair{8.f, 62}, {0.f, -1}}) {
        The("base").SetPrice(basePrice);
        EXPECT_EQ(offer.SaleAmount(), discount);
    }
    // With the base price back, only the missing good can lead to -1.
    The("base").SetPrice(8);
    The("a").Tag = "withdrawn";
    EXPECT_EQ(offer.SaleAmount(), -1);
    EXPECT_FALSE(SavedSection("cdt").GetObject("offers").Has("o"));
}

}
