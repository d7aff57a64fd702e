/*
 * Plays through the presents that lie at friends' places: what one holds, how the day's coin limit
 * is shared out and how script conditions and a quest objective learn of it. OpenAt makes the
 * whole trip, from the visit through a tap on the present to the way home, and reports the coins
 * gained, while posts gather in the test network and the day's record in the "frew" section.
 * SocialManager::friends is static, so tests that depend on who is in it clear it first.
 */
#include "game_steps/friends/FriendReward.h"

#include "ScriptTest.h"
#include "core/language/Language.h"
#include "online/social/SocialManager.h"
#include "quests/lines/QuestLogic.h"
#include "support/TestServer.h"
#include "support/TestSocial.h"
#include "tourists/clickers/ClickerObject.h"
#include "ui_widgets/guide/UITutorialInterface.h"

using testing::ElementsAre, testing::IsEmpty, testing::Optional;

namespace {

// Every present holds 80 coins and a plum; the day's limit at level 2 is 100 coins.
class FriendGifts : public ScriptTest {
protected:
    void SetUp() override {
        ItemKind("plum");
        Data("templates/sections/FriendReward.json", R"({ "friendReward": {
            "Prefab": "clickers/FriendGift", "Packs": [{ "Rewards": { "coins": 80, "plum": 1 } }] } })");
        ScriptTest::SetUp();
        Me().SetLevel(2);
    }

    static FriendReward& Gifts() { return *FriendReward::Instance(); }
    static ClickerObject* Present() {
        return ClickerObject::Existing().empty() ? nullptr : ClickerObject::Existing().front().Get();
    }
    // Gives the coins that were in it, or none when there is no present.
    static std::optional<double> Open() {
        // An empty answer means that no present stood there, while 0 means that one was opened
        // after the day's coins had run out. The tests rely on telling these two apart.
        if (!Present()) return {};
        const double before = Count("coins");
        // The place is copied before the tap, so nothing is asked of the present once it has been
        // opened.
        const Vector3 place = Present()->GetObject().Position();
        WorldTouches::LookAt(place);
        WorldTouches::Tap(place);
        return Count("coins") - before;
    }
    static std::optional<double> OpenAt(std::string_view friendId) {
        VisitFriend({}, friendId);
        std::optional<double> found = Open();
        ReturnHome();
        EXPECT_FALSE(Present()) << "at home";
        return found;
    }
    static SocialData& Add(std::string_view id) {
        SocialData& person = *SocialManager::friends.emplace_back(Make<SocialData>());
        person.SetId(id);
        return person;
    }
    std::vector<std::string> TakePosts() {
        std::vector<std::string> recipients;
        // The exchange leaves an empty feed behind, so each call returns just the posts made since
        // the call before.
        for (const auto& post : std::exchange(network.feed, {})) recipients.push_back(post.recipient);
        return recipients;
    }
    // During a visit a script doesn't go on, so the condition itself is asked.
    static bool IsPassed(const Tutorial& run) { return run.Stages[0]->IsComplete(); }
    bool IsPassed() const { return IsPassed(*script); }
    // The Pause behind the condition keeps the script from running out, so IsPassed() can put the
    // same question again after something has happened.
    bool Passes(const std::string& condition) { return IsPassed(Run({condition, Pause})); }

    TestSocial network;
};

}

// With 100 coins for the day, ann gives 80, ben the remaining 20 and cat none, but the plum comes
// each time, hence three. A second visit to ann finds no present at all.
TEST_F(FriendGifts, EachFriendHasOneADayAndTheyShareTheDaysCoins) {
    EXPECT_THAT(OpenAt("ann"), Optional(80));
    EXPECT_THAT(OpenAt("ben"), Optional(20));
    EXPECT_THAT(OpenAt("ann"), std::nullopt);
    EXPECT_THAT(OpenAt("cat"), Optional(0));
    EXPECT_EQ(Count("plum"), 3);
    RunFor(2.1);
    EXPECT_THAT(TakePosts(), ElementsAre("ann", "ben", "cat")) << "although he had gone home";
    EXPECT_EQ(SavedSection("frew").ToJson(), R"({"l":[{"id":"ann"},{"id":"ben"},{"id":"cat"}],"c":100.0})");
    EXPECT_THAT(OpenAt("rosa"), Optional(0));
    RunFor(2.1);
    EXPECT_THAT(TakePosts(), IsEmpty()) << "the built-in neighbour is on no network";

    Restart();
    EXPECT_THAT(OpenAt("ben"), std::nullopt);
    // These are 80 from ann and 20 from ben; cat and rosa added nothing.
    EXPECT_EQ(Count("coins"), 100);
    Skip(24 * 3600);
    EXPECT_FALSE(SavedSection("frew"));
    EXPECT_THAT(OpenAt("ben"), Optional(80));
    // Here the day goes by while the game is shut, whereas the Skip above let it pass during play.
    Restart(24 * 3600);
    EXPECT_THAT(OpenAt("ben"), Optional(80));
}

TEST_F(FriendGifts, ADayThatBeginsDuringAVisitIsBegunOnce) {
    EXPECT_THAT(OpenAt("ann"), Optional(80));
    // The day turns between 16.9 and 17.1 hours after the start, so the visit to ben begins on the
    // old day and his present is opened on the new one.
    Skip(16.9 * 3600);
    VisitFriend({}, "ben");
    Skip(0.2 * 3600);
    EXPECT_THAT(Open(), Optional(80)) << "yesterday's coins don't count";
    Me().Save();
    // Had the save begun the day a second time, ben would be free again. The new day has used 80
    // coins, so ann's present holds 20 afterwards.
    EXPECT_FALSE(Gifts().CanCollectReward("ben"));
    ReturnHome();
    EXPECT_THAT(OpenAt("ben"), std::nullopt);
    EXPECT_THAT(OpenAt("ann"), Optional(20));
}

TEST_F(FriendGifts, ADamagedSectionLosesOnlyWhatIsDamaged) {
    // Three of the five entries still count, ann's among them. The huge coin sum uses up the
    // limit, so ben's present gives 0 coins, not a negative amount, and still its plum.
    LoadWith({{"frew", R"({"l":[7,"x",null,{"id":"ann"},{"id":[]}],"c":1e300})"}});
    EXPECT_EQ(TakeErrors().size(), 2u);
    ASSERT_TRUE(Me().Loaded());
    EXPECT_EQ(Gifts().TotalRewardsCollected(), 3);
    EXPECT_FALSE(Gifts().CanCollectReward("ann") || Gifts().CanCollectReward(""));
    EXPECT_THAT(OpenAt("ben"), Optional(0));
    EXPECT_EQ(Count("plum"), 1);
}

TEST_F(FriendGifts, TheConditionsHoldAtOnceOrWhenItHappens) {
    const auto taken = [](std::string_view sender) {
        return Format(R"("tutorialConditionGiftTaken": { "Sender": "{0}" })", sender);
    };
    const auto loaded = [](std::string_view whose) {
        return Format(R"("tutorialConditionOnFriendLoaded": { "FBID": "{0}" })", whose);
    };
    const std::string available = R"("tutorialConditonGiftsAvailable": {})";
    SocialManager::friends.clear();
    EXPECT_FALSE(Passes(available));
    Add("ann");
    SocialManager::OnFriendsLoaded(SocialManager::friends);
    EXPECT_TRUE(IsPassed());
    // At home the player's own id, "Player" and an empty FBID hold. On a visit "Friend" and the
    // friend's id take over, and the empty one holds in both places.
    EXPECT_TRUE(Passes(loaded("Player")) && Passes(loaded("")) && Passes(loaded(Me().UserId())));
    EXPECT_FALSE(Passes(loaded("Friend")) || Passes(loaded("ann")));

    VisitFriend({}, "ann");
    EXPECT_TRUE(Passes(loaded("Friend")) && Passes(loaded("ann")) && Passes(loaded("")));
    EXPECT_FALSE(Passes(loaded("Player")) || Passes(loaded("ben")) || Passes(taken("ann")));
    // The checks above were all false, so none was skipped and script is still the one from
    // taken("ann"). The three conditions thus wait side by side when the present is opened.
    Tutorial &ofAnn = *script, &ofBen = Run({taken("ben"), Pause}), &ofAnybody = Run({taken(""), Pause});
    Open();
    EXPECT_TRUE(IsPassed(ofAnn) && IsPassed(ofAnybody));
    EXPECT_FALSE(IsPassed(ofBen));
    EXPECT_TRUE(Passes(taken("ann")));
    // A named sender can be looked up afterwards, but an empty one is met just by a present taken
    // while the condition waits.
    EXPECT_FALSE(Passes(taken("")));
    for (Tutorial* running : Tutorial::Existing()) running->Stop();  // saving waits for them
    ReturnHome();

    SocialManager::friends.clear();
    Add("ann");
    EXPECT_FALSE(Passes(available));
    Skip(24 * 3600);
    Me().Save(true);
    EXPECT_TRUE(IsPassed()) << "the first save of the day brings the presents back";

    // While the load is under way nobody's place counts as loaded, so the condition waits until
    // the routine ends.
    RoutineHandle load = Me().Load();
    Frames();
    EXPECT_FALSE(Passes(loaded("Player")));
    Await(load);
    EXPECT_TRUE(IsPassed());
}

TEST_F(FriendGifts, TheNetworkIsReachedByAnAnswerALoginOrAVisit) {
    const std::string connected = R"("tutorialConditionNetConnected": {})";
    EXPECT_FALSE(Passes(connected)) << "no address is set, so nobody is asked";
    // Neither a failed login nor this loading of the player himself counts as reaching the
    // network.
    SocialManager::OnLogin(false, nullptr);
    Player::OnLoaded(Me(), false);
    EXPECT_FALSE(IsPassed());
    SocialManager::OnLogin(true, nullptr);
    EXPECT_TRUE(IsPassed());

    TestServer server;
    // With a server the condition isn't met on the spot but some frames later, when the answer has
    // come. Once the server is killed, two seconds bring none.
    EXPECT_FALSE(Passes(connected));
    EXPECT_TRUE(RunUntil([&] { return IsPassed(); }));
    server.Kill();
    EXPECT_FALSE(Passes(connected));
    RunFor(2);
    EXPECT_FALSE(IsPassed());
    Player::OnLoaded(Player::Create(), true);
    EXPECT_TRUE(IsPassed());
}

TEST_F(FriendGifts, TheObjectiveTellsWhenNoneIsLeftToday) {
    Run({R"("questLogicGetFriendReward": { "Count": 2 })"});
    auto isToldToWait = [&] {
        StepAt<QuestLogic>(0).Show();
        Frames(2);
        return UITutorialInterface::IsOpen();
    };
    SocialManager::friends.clear();
    // Without friends there is nothing to wait for, so the guide stays shut, as it does while
    // ann's present is still to be had.
    EXPECT_FALSE(isToldToWait());
    Add("ann");
    EXPECT_FALSE(isToldToWait());
    VisitFriend({}, "ann");
    Open();
    EXPECT_TRUE(isToldToWait());
    EXPECT_EQ(TextOf("Guide/line"), Language::Get("WaitTomorrow"));
}
