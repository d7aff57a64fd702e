#include "core/Messages.h"
#include "core/language/Language.h"
#include "engine/system/Preferences.h"
#include "online/RemoteTest.h"
#include "online/profiles/Players.h"
#include "online/social/SocialManager.h"
#include "state/profile/PlayerLoaderLocal.h"
#include "state/profile/PlayerProfile.h"
#include "support/TestCloud.h"
#include "support/TestCounters.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"

namespace {

class FriendVisits : public RemoteTest {
protected:
    void Start() {
        StartEngine();
        StartPlayer(TestInterface::With(R"({ "use": "windows/Dialog" })", "", R"({ "use": "ui/FloatingMessage" })"));
        TestInterface::Settle();
    }
    // On the older server.
    SocialData& Neighbour(std::string_view id, int level) {
        TestCloud::Put(server, id, {{"lvl", ToText(level)}}, level);
        return Stranger(id);
    }
    // Makes the record alone and puts nothing on the server, so a load finds no farm unless the
    // test stores one under the same id.
    SocialData& Stranger(std::string_view id) {
        people.push_back(Make<SocialData>());
        people.back()->SetId(id);
        return *people.back();
    }
    // Tells that the loading is over, not that it succeeded: a failed visit ends it too, so the
    // tests look at the active player next.
    static bool Arrives() {
        return RunUntil([] { return !Players::IsLoading(); }, 20);
    }
    static bool IsHome() { return Player::Active() == &Me() && Players::ActiveOrLoading() == &Me() && Me().Loaded(); }
    static bool IsVeiled() { return GUIManager::Instance()->GetObject().FindChild("Veil"); }
    // Counts the siblings of the own player together with him: 1 at home, 2 during a visit. A host
    // left behind by an earlier visit would make it 3.
    static int PlayersAlive() { return int(Me().GetObject().Parent()->Children().size()); }

    // Keeps the records for the length of the test. As the vector holds pointers, references
    // handed out earlier stay good when it grows.
    std::vector<Owned<SocialData>> people;
};

int failures = 0;
void CountFailure(int) { ++failures; }
// The stored text itself is well formed; the value of "it" is the broken part. Hooked to OnSaved,
// it spoils slot 0 after a save that had gone well.
void DamageStoredFarm(Player&) {
    Preferences::SetText(PlayerLoaderLocal::Slots[0], PlayerProfile::ToStoredText({{"lvl", "1"}, {"it", "{ broken"}}));
}
// The comma first clears the flag and then yields the name of the one who forbids.
std::string ForbidSaving(bool& allowed) { return allowed = false, "Lesson"; }

}

TEST_F(FriendVisits, FromFriendToFriendAndHomeTheOwnFarmIsAsItWasLeft) {
    Start();
    Give("coins", 70);
    // He is at home already, so this must not leave a loading behind.
    Players::ReturnHome();
    EXPECT_FALSE(Players::IsLoading());
    // The second round leaves from the first friend's farm instead of from home, which is why the
    // count of players must still be 2.
    for (int level : {4, 9}) {
        Players::LoadFriend(Neighbour(Format("friend {0}", level), level));
        Players::LoadFriend(Neighbour("another", 30));  // is not queued
        EXPECT_TRUE(IsVeiled());
        ASSERT_TRUE(Arrives());
        Frames(2);
        EXPECT_EQ(Player::Active()->Level(), level);
        EXPECT_EQ(Player::Active()->GetObject().Name(), Format("friend {0}", level));
        EXPECT_EQ(PlayersAlive(), 2);
    }
    Give("coins", 7);  // as a purchase that arrives during the visit
    Players::ReturnHome();
    EXPECT_EQ(Players::ActiveOrLoading(), &Me());
    ASSERT_TRUE(Arrives());
    Frames(2);
    EXPECT_TRUE(IsHome());
    EXPECT_EQ(PlayersAlive(), 1);
    EXPECT_EQ(Count("coins"), 77);
    EXPECT_FALSE(IsVeiled());
}

TEST_F(FriendVisits, ALevelThatWaitedForItsTurnIsCelebratedAtHome) {
    Data("settings/PlayerExperience.json", R"({ "levels": [ {} ] })");
    StartEngine();
    StartPlayer(TestInterface::With(R"({ "use": "windows/Dialog" }, { "use": "windows/LevelUp" })", TestCounters,
                                    R"({ "use": "ui/FloatingMessage" })"));
    TestInterface::Settle();
    // The open dialog holds the level's window back. Without it LevelUp could open before the
    // visit and nothing would be left to show at home.
    Messages::ShowDialog("Friends", nullptr, "Whom to visit?");
    Items().AddItem(Item::ExperienceID(), 100, nullptr, ProcessMethod::NoCheck);
    ASSERT_EQ(Me().Level(), 2);
    RunFor(3);
    Players::LoadFriend(Neighbour("friend", 4));  // closes what the level waited for
    ASSERT_TRUE(Arrives());
    RunFor(2);
    EXPECT_FALSE(FindWidget("LevelUp"));
    Players::ReturnHome();
    ASSERT_TRUE(Arrives());
    EXPECT_TRUE(RunUntil([] { return FindWidget("LevelUp") != nullptr; }, 3));
}

TEST_F(FriendVisits, AFriendWhoDoesNotLoadIsToldOfAndTheOwnFarmComesBack) {
    Start();
    Players::OnLoadFailed.Add<&CountFailure>();
    struct Case {
        std::string_view id, message;
        int gamingId;
        std::string_view farm;  // empty: he has none
    };
    // With a GamingId above 0 the failure goes through OnLoadFailed once and opens a dialog.
    // "nobody" has 0, so failures stays 0 and the floating message tells of it.
    for (const Case& visit :
         {Case{"rosa", "frienderror", 1, ""}, Case{"gone", "friend_missing", 55, ""},
          Case{"damaged", "friend_missing", 56, "{ broken"}, Case{"nobody", "friend_missing", 0, ""}}) {
        SocialData& person = Stranger(visit.id);
        person.GamingId = visit.gamingId;
        if (!visit.farm.empty())
            TestCloud::Put(server, visit.id, {{"lvl", "5"}, {"it", std::string(visit.farm)}, {"a", "1"}}, 5);
        failures = 0;
        // One more coin before each attempt, so a failed visit that brought back an older state
        // would show in the count.
        Give("coins", 1);
        const double coins = Count("coins");
        if (visit.id == "rosa") server.Fail(9);
        Players::LoadFriend(person);
        ASSERT_TRUE(Arrives());
        server.Behave();
        EXPECT_EQ(TakeErrors().size(), visit.farm.empty() ? 0u : 1u) << visit.id;
        EXPECT_EQ(failures, visit.gamingId > 0) << visit.id;
        TestInterface::Settle();
        // The vector repeats the name failures times: one "UIDialog" for 1, an empty list for 0.
        EXPECT_EQ(TestInterface::OpenWindows(), std::vector<std::string>(size_t(failures), "UIDialog")) << visit.id;
        EXPECT_EQ(TextOf(failures ? "Dialog/elements" : "FloatingMessage"), Language::Get(visit.message));
        GUIManager::CloseAllWindows();
        EXPECT_TRUE(IsHome() && PlayersAlive() == 1) << visit.id;
        EXPECT_EQ(Count("coins"), coins);
    }
}

TEST_F(FriendVisits, WithoutASaveNoVisitStartsAndAnOwnFarmThatFailsIsTriedTwice) {
    Start();
    Player::CanSave.Add<&ForbidSaving>();
    Players::LoadFriend(Neighbour("ann", 4));
    EXPECT_FALSE(Players::IsLoading());
    Frames(2);
    EXPECT_EQ(TextOf("FloatingMessage"), Language::Get("visit_not_saved"));
    Player::CanSave.Remove<&ForbidSaving>();

    Players::LoadFriend(Neighbour("ann", 4));
    ASSERT_TRUE(Arrives());
    // Added after ann has arrived, so the damage hits what is saved from here on and not the visit
    // itself.
    Player::OnSaved.Add<&DamageStoredFarm>();
    Players::ReturnHome();
    ASSERT_TRUE(Arrives());
    ASSERT_TRUE(RunUntil([] { return FindWidget("Dialog"); }));
    TestInterface::Settle();
    // One error for each of the two attempts to load the own farm.
    EXPECT_EQ(TakeErrors().size(), 2u);
    EXPECT_EQ(TextOf("Dialog/elements"), Language::Get("load_failed"));
    EXPECT_TRUE(Player::Active() == &Me() && PlayersAlive() == 1 && !IsVeiled());
    TapWidget("Dialog/buttons/BlueButton:2");
    TestInterface::Settle();
    EXPECT_EQ(TextOf("Dialog/elements/placeholder"), Language::Get("report_write"));
}

// Its gift would be saved during the visit, and given once more at home.
TEST_F(FriendVisits, ALessonThatBeginsDuringTheDownloadKeepsHimAtHome) {
    Start();
    SocialData& ann = Neighbour("ann", 4);
    ann.GamingId = 55;
    Players::LoadFriend(ann);
    // LoadFriend has passed its own check by now, so the refusal has to come from a second look
    // once the download is done.
    Player::CanSave.Add<&ForbidSaving>();
    Give("coins", 7);
    ASSERT_TRUE(Arrives());
    Player::CanSave.Remove<&ForbidSaving>();
    TestInterface::Settle();
    EXPECT_EQ(TextOf("FloatingMessage"), Language::Get("visit_not_saved"));
    EXPECT_TRUE(IsHome() && PlayersAlive() == 1 && !IsVeiled());
    EXPECT_TRUE(TestInterface::OpenWindows().empty());
    // The 7 coins given under the lock are not there: the farm stands as it did when the visit was
    // asked for, and the lesson can give its gift again without doubling it.
    EXPECT_EQ(Count("coins"), 0);
}

TEST_F(FriendVisits, ASilentServerDoesNotKeepHimWaitingForMinutes) {
    Start();
    SocialData& ann = Stranger("ann");
    ann.GamingId = 55;
    server.Hang(9);
    Players::LoadFriend(ann);
    // After 20 steps of a second he still waits; after 10 more he must be home, so the limit lies
    // between 20 and 30 seconds.
    Frames(20, 1);
    EXPECT_TRUE(IsVeiled());
    Frames(10, 1);
    TestInterface::Settle();
    EXPECT_TRUE(IsHome() && PlayersAlive() == 1 && !IsVeiled());
    EXPECT_EQ(TextOf("Dialog/elements"), Language::Get("friend_missing"));
}
