/*
 * Tests the path of a purchase from the store to the player's profile: grant, save, announcement,
 * record, second save and only then the confirmation. ScriptedStore plays the store: it notes what
 * the wrapper asks for and speaks only when a test calls its listener through Answer or Deliver.
 * MoodyLoader makes saving fail or loading slow, so that a purchase can be interrupted at chosen
 * points. The rule behind most tests is that an unconfirmed purchase will be delivered again, so a
 * repeated delivery must neither lose the goods nor grant them twice.
 */
#include "BankTest.h"
#include "core/Messages.h"
#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Preferences.h"
#include "services/store/IAPEngineWrapper.h"
#include "services/store/IAPFBWrapper.h"
#include "state/profile/PlayerLoaderLocal.h"

using testing::ElementsAre;
using testing::IsEmpty;

// It says only what the test makes it say.
class ScriptedStore : public AppStore {
    OBJECT(ScriptedStore, AppStore)
public:
    // These are static so that tests can reach them without the instance, which the wrapper
    // creates from JSON, and so that they carry over a restart.
    static inline std::vector<Listing> listed;
    static inline Ref<Listener> game;
    static inline std::vector<std::string> asked;

private:
    void Initialize(std::vector<Listing> listings, Ref<Listener> listener) override {
        listed = listings, game = listener;
        asked.push_back("init");
    }
    void Buy(const Product& product) override { asked.push_back("buy " + product.title); }
    // The asked list holds confirmations as well as purchases, so a test that expects it empty
    // also proves that nothing was confirmed.
    void Confirm(const Purchase& purchase) override { asked.push_back("confirm " + purchase.transactionId); }
};
FIELDS(ScriptedStore)

class MoodyLoader : public PlayerLoaderLocal {
    OBJECT(MoodyLoader, PlayerLoaderLocal)
public:
    static inline bool isDiskFull = false, isSlow = false;

    void BeginSave(Player& player, const ProfileDictionary& profile) override {
        // With a full disk the save is not begun, and FinishSave then reports failure without
        // asking the base class.
        if (!isDiskFull) PlayerLoaderLocal::BeginSave(player, profile);
    }
    bool FinishSave() override { return !isDiskFull && PlayerLoaderLocal::FinishSave(); }
    Routine Load(Player& player, ProfileDictionary& profile) override {
        co_await PlayerLoaderLocal::Load(player, profile);
        // The profile has been read by now, but the load does not count as finished for another
        // second.
        if (isSlow) co_await Seconds(1);
    }
};
FIELDS(MoodyLoader)

namespace {

class Store : public BankTest {
public:
    // Notes the state at the moment of saving: "save 10 1" means 10 gems and one purchase counted.
    static void NoteSave() { heard.push_back(Format("save {0} {1}", Count("gems"), BankBundles::BuyCount())); }
    static void NoteGrant() { heard.push_back(Format("granted, paying {0}", Value().isPaying())); }
    static void NoteRecord() { heard.push_back("record"); }
    static void NoteOnce() { heard.push_back("once"); }
    static void NoteEvery() { heard.push_back("every"); }
    static void NoteLine(const LogLine& line) { heard.push_back(line.message); }
    static void NoteToast(const std::string& text, float) { heard.push_back(text); }

protected:
    static constexpr std::string_view wrapper =
        R"({ "parts": [ { "is": "IAPEngineWrapper", "store": { "is": "ScriptedStore" } } ] })";

    Store() {
        // The settings and goods must be in place before the game starts and reads them.
        Data("settings/PlayerSettings.json", R"({ "Loader": "MoodyLoader" })");
        Good("a", 4.99);
        Good("b", 9.99);
    }
    void Open() {
        Start(wrapper);
        RunFor(0.2);
        // Drops the first "init", so the tests see only what is asked after opening.
        Asked();
    }

    static AppStore::Product Product(std::string tag, float price = 5, std::string text = "5 €") {
        // The tag also serves as the title, which is why the scripted store notes "buy a" and not
        // the full product id.
        return {Sku(tag), tag, "", price, text, "EUR"};
    }
    static void Answer() { ScriptedStore::game->OnInitialized({Product("a"), Product("b")}); }
    static void Deliver(std::string transaction, std::string tag = "a") {
        ScriptedStore::game->OnPaid({Product(tag), transaction, "receipt"});
    }
    static std::vector<std::string> Asked() { return std::exchange(ScriptedStore::asked, {}); }

    // Also on the disk: the game is not given the chance to save.
    static void ExpectGrantedOnce() {
        // Two seconds also cover the extra second of a slow load. The checks below expect
        // transaction 1, a bundle of 10 gems and no other requests, so callers must clear earlier
        // ones with Asked.
        RunFor(2);
        EXPECT_THAT(Asked(), ElementsAre("confirm 1"));
        // What is in memory is thrown away and the profile loaded again, so the counts come from
        // the last save.
        Preferences::Reload();
        Await(Me().Load());
        EXPECT_EQ(Count("gems"), 10);
        EXPECT_EQ(Value().GetBuyCount(), 1);
    }
};

void Fail() { throw std::runtime_error("a listener failed"); }
// Used as a listener of the announcement, which lies between the two saves of a grant: the first
// succeeds and the second fails.
void FillDisk() { MoodyLoader::isDiskFull = true; }
// The comma sets the flag and then returns the reason for the refusal.
std::string BlockSaving(bool& allowed) { return allowed = false, "lesson"; }

TEST_F(Store, APurchaseIsGrantedSavedAnnouncedRecordedAndOnlyThenConfirmed) {
    Open();
    Player::OnSaved.Add<&NoteSave>();
    VirtualGood::OnGlobalPurchased.Add<&NoteGrant>();
    PlayerValue::OnPurchaseValidated.Add<&NoteRecord>();
    Deliver("1");
    // The goods are already saved when the purchase is announced. The player does not count as
    // paying yet at that point.
    EXPECT_THAT(Heard(), ElementsAre("save 10 1", "granted, paying False", "record", "save 10 1"));
    ExpectGrantedOnce();
}

TEST_F(Store, FailingListenersKeepNothingOfAPurchase) {
    Good("both", 1, R"("BundleContent": [ { "Item": { "item": "coins", "count": 7 } },
                                          { "Item": { "item": "gems", "count": 10 } } ])");
    Open();
    PlayerItems::OnGlobalItemsUpdate.Add<&Fail>();
    VirtualGood::OnGlobalPurchased.Add<&Fail>();
    VirtualGood::OnGlobalPurchased.Add<&NoteGrant>();
    PlayerValue::OnPurchaseValidated.Add<&Fail>();
    Deliver("1", "both");
    // Coins and gems each set off the failing item listener, and the announcement and the record
    // add one error each: 2 + 1 + 1 = 4.
    EXPECT_EQ(TakeErrors().size(), 4u);
    // The listener after the failing one is still called.
    EXPECT_THAT(Heard(), ElementsAre("granted, paying False"));
    EXPECT_EQ(Count("coins"), 7);
    ExpectGrantedOnce();
}

TEST_F(Store, APurchaseInALessonIsSavedWithTheLessonsEndOrComesAgain) {
    Open();
    // Gives the restart below a save without the purchase to come back to.
    Me().Save();
    for (bool isLeftInItsMiddle : {true, false}) {
        Player::CanSave.Add<&BlockSaving>();
        Deliver("1");
        EXPECT_EQ(Count("gems"), 10);
        EXPECT_THAT(Asked(), IsEmpty());
        // The first round loses the unsaved grant and returns to 0 gems. The second delivers the
        // same transaction again, which must be granted because no save knows it.
        if (isLeftInItsMiddle) Restart();
        RunFor(0.2);
        Asked();
        Player::CanSave.Remove<&BlockSaving>();
        EXPECT_EQ(Count("gems"), isLeftInItsMiddle ? 0 : 10);
    }
    // Once saving is allowed again, this save holds the purchase, and the confirmation may follow.
    Me().Save();
    ExpectGrantedOnce();
}

TEST_F(Store, APurchaseWaitsForTheFirstLoad) {
    StartGame(Format(R"({ "children": [ { "use": "Players" }, {0} ] })", Scene(wrapper)));
    // Stops as soon as the wrapper has reached the store, which here happens before the profile is
    // loaded.
    RunUntil([] { return bool(ScriptedStore::game); });
    ASSERT_FALSE(Me().Loaded());
    Deliver("1");
    // The repeated delivery must not be queued as a second purchase.
    Deliver("1");
    EXPECT_THAT(Asked(), ElementsAre("init"));
    ExpectGrantedOnce();
}

TEST_F(Store, APurchaseWaitsWhileAProfileIsFetchedAndAfterAFailedLoad) {
    Open();
    Me().Save();
    MoodyLoader::isSlow = true;
    // Not awaited, so the delivery falls into the time in which the profile is being fetched.
    Me().Load();
    Deliver("1");
    // After a failed load there is no profile to grant to, so the purchase goes on waiting until a
    // load succeeds.
    Await(Me().Load({{"ltv", "damaged"}}));
    EXPECT_TRUE(TookOneError("did not load"));
    RunFor(1);
    EXPECT_THAT(Asked(), IsEmpty());
    Me().Load();
    ExpectGrantedOnce();
}

TEST_F(Store, APurchaseWaitsAtHomeDuringAVisit) {
    Open();
    // The store has to have answered, or the purchases below would only be remembered and not
    // started.
    Answer();
    VisitFriend();
    Messages::OnMessageShowRequested.Add<&NoteToast>();
    Deliver("1");
    RunFor(1);
    EXPECT_EQ(Count("gems"), 0);
    EXPECT_THAT(Heard(), ElementsAre(Language::Get("store_waits_at_home")));

    // The purchase of a is not passed to the store but answered with the message again, because a
    // paid one is still waiting. b is not held up by it.
    for (auto tag : {"a", "b"}) IAPWrapper::Purchase(Sku(tag));
    EXPECT_THAT(Asked(), ElementsAre("buy b")) << "The other one waits already, and has its price for one purchase";
    EXPECT_THAT(Heard(), ElementsAre(Language::Get("store_waits_at_home")));
    ReturnHome();
    ExpectGrantedOnce();
    // Once the waiting purchase has been granted, a can be bought again.
    IAPWrapper::Purchase(Sku("a"));
    EXPECT_THAT(Asked(), ElementsAre("buy a"));
}

class StoreWithFullDisk : public Store, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(WithAndWithoutALoadBetween, StoreWithFullDisk, testing::Bool());

TEST_P(StoreWithFullDisk, APurchaseIsConfirmedByTheFirstSaveThatHoldsIt) {
    Open();
    Me().Save();
    MoodyLoader::isDiskFull = true;
    Deliver("1");
    Deliver("1");
    // The load brings back the profile saved before the purchase, so the grant in memory is lost
    // and has to be made anew. With or without it, the goods must be there exactly once.
    if (GetParam()) Await(Me().Load());
    RunFor(1);
    EXPECT_THAT(Asked(), IsEmpty());
    MoodyLoader::isDiskFull = false;
    // The first save that can succeed; only after it may the confirmation be sent.
    Me().Save();
    ExpectGrantedOnce();
}

TEST_F(Store, AGrantThatWasCutShortAfterItsFirstSaveIsOnlyCompleted) {
    Open();
    VirtualGood::OnGlobalPurchased.Add<&FillDisk>();
    Deliver("1");
    VirtualGood::OnGlobalPurchased.Remove<&FillDisk>();
    Restart();
    MoodyLoader::isDiskFull = false;
    RunFor(0.2);
    // The first save of the grant is on the disk, hence the 10 gems, but the second failed and so
    // nothing was confirmed.
    ASSERT_THAT(Asked(), ElementsAre("init"));
    ASSERT_EQ(Count("gems"), 10);

    VirtualGood::OnGlobalPurchased.Add<&NoteGrant>();
    // The repeated delivery goes through the announcement again but adds no goods: there must be
    // 10 gems, not 20.
    Deliver("1");
    EXPECT_THAT(Heard(), ElementsAre("granted, paying False")) << "The save held no booster yet";
    ExpectGrantedOnce();
}

TEST_F(Store, OnlyAKnownTransactionIsNotGrantedAgain) {
    Open();
    Deliver("1");
    Restart();
    RunFor(0.2);
    // Clears the first confirmation too, so the one expected below must answer the repeated
    // delivery. A known transaction is confirmed again without a new grant.
    Asked();
    Deliver("1");
    ExpectGrantedOnce();

    RunFor(0.2);
    for (auto transaction : {"2", "", ""}) Deliver(transaction);
    // Each of the three further deliveries is granted: 10 + 3 * 10 = 40.
    EXPECT_EQ(Count("gems"), 40);
}

TEST_F(Store, AProductWithoutABundleIsLeftWithTheStore) {
    Open();
    Deliver("1", "unknown");
    EXPECT_TRUE(TookOneError("Not found good for " + Sku("unknown")));
    // Even a successful save does not confirm the purchase, since nothing was granted for it.
    Me().Save();
    EXPECT_THAT(Asked(), IsEmpty());
    EXPECT_THAT(Value().PurchaseList(), IsEmpty());
}

TEST_F(Store, OfRequestsBeforeTheAnswerTheLatestIsStartedOnce) {
    // No wrapper exists yet, so this request is refused and not remembered.
    IAPWrapper::Purchase("a");
    EXPECT_TRUE(TookOneError("Store not initialized "));
    Open();
    IAPWrapper::Purchase(Sku("a"));
    IAPWrapper::Purchase(Sku("b"));
    Answer();
    Answer();
    // Asking to buy before the store has answered makes the wrapper ask it again. Only the latest
    // wish is kept, and the first answer uses it up, so the second answer starts nothing.
    EXPECT_THAT(Asked(), ElementsAre("init", "init", "buy b"));
}

TEST_F(Store, WhoAsksForWhatTheStoreDoesNotSellIsToldSo) {
    Open();
    AppStore::Product withheld = Product("b");
    withheld.isAvailable = false;
    ScriptedStore::game->OnInitialized({Product("a"), withheld});
    Messages::OnMessageShowRequested.Add<&NoteToast>();
    IAPWrapper::Purchase("other");
    EXPECT_TRUE(TookOneError("Unknown bundle other"));
    IAPWrapper::Purchase(Sku("b"));
    EXPECT_THAT(Asked(), IsEmpty());
    // Both attempts show the same message, but only the unknown bundle is logged as an error.
    EXPECT_EQ(Heard(), std::vector(2, Language::Get("store_not_for_sale")));
}

// The type is passed by reference, so the listener overrides it before the goods are listed to the
// store.
void MakeSubscription(VirtualGood& good, ProductType& type) {
    if (good.Tag == "b") type = ProductType::Subscription;
}

TEST_F(Store, EveryResumeAsksTheStoreAgain) {
    Open();
    BankBundles::CheckProductType.Add<&MakeSubscription>();
    IAPWrapper::OnLoaded.Add<&NoteOnce>();
    IAPWrapper::OnEveryLoad.Add<&NoteEvery>();
    IAPWrapper::Instance()->ReInitWrapper(Callback<>([] { heard.push_back("callback"); }));
    Answer();
    FrameLoop::Pause(true);
    // Going into the pause leaves the loaded state alone; coming back drops it until the store
    // answers again.
    EXPECT_TRUE(IAPWrapper::IsLoaded());
    FrameLoop::Pause(false);
    EXPECT_FALSE(IAPWrapper::IsLoaded());
    Answer();
    EXPECT_THAT(Asked(), ElementsAre("init", "init"));
    // The first answer sets off "once", the callback and "every"; the second sets off "every"
    // alone.
    EXPECT_THAT(Heard(), ElementsAre("once", "callback", "every", "every"));
    EXPECT_THAT(ScriptedStore::listed,
                ElementsAre(testing::FieldsAre(Sku("a"), ProductType::Consumable, "GooglePlay", Sku("a")),
                            testing::FieldsAre(Sku("b"), ProductType::Subscription, "GooglePlay", Sku("b"))));
}

TEST_F(Store, OnlySoundPricesReplaceTheAuthoredOnes) {
    Open();
    AppStore::Product withheld = Product("b");
    withheld.isAvailable = false;
    // The first product has a suspiciously low price and the second lacks its price text, so both
    // leave the authored 4.99 $ in place. The withheld one only stops b from being sold, without
    // an error.
    ScriptedStore::game->OnInitialized({Product("a", 0.1f), Product("a", 3, ""), withheld, Product("c")});
    EXPECT_THAT(TakeErrors(), ElementsAre("Strange price for a -  - EUR - 0.1 - 5 €",
                                          "Strange price for a -  - EUR - 3 - ", "Unknown bundle [" + Sku("c") + "]"));
    EXPECT_EQ(The("a").PriceText(), "4.99 $");
    EXPECT_FALSE(The("b").CanPurchase);

    // A sound answer puts both right: the store's price replaces the authored one, and b can be
    // bought again.
    Answer();
    EXPECT_EQ(std::tuple(The("a").Price(), The("a").PriceText(), The("a").Currency()), std::tuple(5.f, "5 €", "EUR"));
    EXPECT_TRUE(The("b").CanPurchase);
}

TEST_F(Store, AFailureIsLoggedByItsReasonAndToldToWhoWantedToBuy) {
    Open();
    Log::OnLine.Add<&NoteLine>();
    Messages::OnMessageShowRequested.Add<&NoteToast>();
    for (auto [reason, line] : {std::pair{AppStore::Failure::ServiceUnavailable, "Billing disabled!"},
                                {AppStore::Failure::NoProducts, "No products available for purchase!"},
                                {AppStore::Failure::UnknownApplication, "Is your App correctly uploaded"}}) {
        ScriptedStore::game->OnInitializeFailed(reason);
        // Log lines and messages to the player share one list, so exactly two entries also prove
        // that no message appears while nobody wants to buy.
        EXPECT_THAT(Heard(), ElementsAre("Billing failed to initialize!", testing::StartsWith(line)));
    }
    EXPECT_TRUE(TookOneError("publisher console"));
    IAPWrapper::Purchase(Sku("a"));
    ScriptedStore::game->OnInitializeFailed(AppStore::Failure::NoProducts);
    // Now a purchase is waiting, so the player is told as well. The wish survives the failure.
    EXPECT_THAT(Heard(), testing::Contains(Language::Get("store_awaited")));
    EXPECT_FALSE(IAPWrapper::IsLoaded());
    Asked();
    Answer();
    EXPECT_THAT(Asked(), ElementsAre("buy a")) << "it begins at the next answer";
}

TEST_F(Store, TheTargetStoreDecidesThePlatform) {
    using enum PlatformType;
    // The target replaces plain ANDROID only; the more specific platforms and the non-Android ones
    // stay as detected.
    for (auto [target, detected, platform] : {std::tuple{TargetStore::NotSpecified, BAZAAR, BAZAAR},
                                              {TargetStore::GooglePlayAIDL, HUAWEI, HUAWEI},
                                              {TargetStore::SamsungApps, IOS, IOS},
                                              {TargetStore::SamsungApps, WEB, WEB},
                                              {TargetStore::AmazonAppStore, ANDROID, AMAZON}}) {
        AppStore::Target = target;
        IAPEngineWrapper::ModifyPlatform(detected);
        EXPECT_EQ(detected, platform);
    }
    Open();
    // The target set by the last row is still in force, so the goods are listed under its store
    // name.
    EXPECT_EQ(ScriptedStore::listed.at(0).storeName, "AmazonApps");
}

TEST_F(Store, TheSocialNetworkIsToldToConsumeWhatWasGrantedAtHome) {
    struct : IAPFBWrapper::Network {
        std::string AccessToken() const override { return "a&b"; }
        void Post(const std::string& path) override { posted.push_back(path); }
        std::vector<std::string> posted;
    } network;
    Start(R"({ "parts": ["IAPFBWrapper"] })");
    auto& social = *Scenes::Find<IAPFBWrapper>();
    social.SetNetwork(&network);
    VisitFriend();

    Log::OnLine.Add<&NoteLine>();
    // The token holds a slash and a question mark, and the access token an ampersand, to show that
    // each is escaped in the posted path.
    const JsonObject paid{{"product_id", Sku("a")}, {"purchase_token", "../me?x"}};
    social.HandleResult(nullptr);
    // In turn a refusal, an empty result, one without a token and a valid one. The valid one logs
    // nothing, because during the visit it has to wait.
    for (const IAPFBWrapper::Result& result :
         {IAPFBWrapper::Result{"declined", paid}, {}, {"", {{"product_id", Sku("a")}}}, {"", paid}})
        social.HandleResult(&result);
    EXPECT_THAT(Heard(),
                ElementsAre("Null Response", "FB result : declined", "empty ResultDictionary", "empty product"));
    EXPECT_TRUE(TookOneError("declined"));
    EXPECT_THAT(network.posted, IsEmpty());

    ReturnHome();
    RunFor(0.2);
    EXPECT_EQ(Count("gems"), 10);
    // The request to consume goes out only after the goods have been granted at home.
    EXPECT_THAT(network.posted, ElementsAre("/..%2Fme%3Fx/consume?access_token=a%26b"));

    Restart();
    // The restart has made a new wrapper, which needs to be given the network again.
    Scenes::Find<IAPFBWrapper>()->SetNetwork(&network);
    RunFor(0.2);
    const IAPFBWrapper::Result again{"", paid};
    Scenes::Find<IAPFBWrapper>()->HandleResult(&again);
    EXPECT_EQ(Count("gems"), 10) << "The first request to consume it may never have arrived";
    // The same purchase grants nothing more, but the request to consume it is sent a second time.
    EXPECT_EQ(network.posted.size(), 2u);
}

}
