/*
 * Plays profile changes against a scripted server and checks that the ids and the farm stay
 * together. StartOnline waits for ids, then creates the player and empties the server's record of
 * requests, so that TakeModes sees what the test itself caused. The ids are held both in memory
 * and in Preferences; RestartOnline makes Remote read them again, which is how the tests find out
 * what an interrupted or refused switch has left behind. Finish runs frames until a task ends,
 * since answers arrive only while frames run.
 */
#include "online/RemoteTest.h"

#include "engine/system/Preferences.h"
#include "online/remote/Remote.h"
#include "online/remote/RemoteAPI.h"
#include "online/remote/RemoteData.h"
#include "state/profile/PlayerLoaderLocal.h"

// The player is started after a profile id above 0 has come, so tests that begin here have ids
// from their first line. Take then drops the requests of the start, which would otherwise show up
// in the first TakeModes. Throws if no id comes in time.
void RemoteTest::StartOnline() {
    StartEngine();
    if (!RunUntil([] { return Remote::VostekProfileId() > 0; })) throw std::runtime_error("No ids came");
    StartPlayer();
    server.Take();
}

void RemoteTest::RestartOnline() {
    CloseGame();
    Remote::UpdateIDsOnLoad();
    OpenGame();
}

// Take removes what it returns, so a second call gives just the newer requests. Those outside
// /live/ are left out, and the modes stand in order of arrival.
std::string RemoteTest::TakeModes() {
    std::string modes;
    for (const TestServer::Request& request : server.Take("/live/"))
        modes += (modes.empty() ? "" : " ") + request.fields.Get("mode", "");
    return modes;
}

// The code is made from the very text that goes out as the result. A test can therefore put
// nonsense into the result and still have it pass the signature check and reach the code that
// reads it.
std::string RemoteTest::Envelope(std::string_view result) {
    return JsonObject{{"result", result}, {"code", RemoteAPI::Sign(result, ModeName::None)}, {"error", "ignored"}}
        .ToJson();
}

void RemoteTest::AnswerWith(std::string_view result, int times) { server.Answer(200, Envelope(result), times); }

namespace {

class RemoteProfiles : public RemoteTest {
protected:
    // Profile and gaming are compared as one pair, so a change that reached only one of the two is
    // noticed.
    static std::pair<int, int> Ids() { return {Remote::VostekProfileId(), Remote::VostekGamingId()}; }
    // With hideEmpty, profiles without a save are left out: just after CreateNewProfile the full
    // list has 2 entries and this one 1.
    static std::vector<Profile> List(bool hideEmpty = true) {
        return Finish(Remote::GetProfiles(Remote::VostekProfileId(), Remote::VostekGameId(), hideEmpty)).value();
    }
    static void AwaitLoad() {
        ASSERT_TRUE(RunUntil([] { return Me().Loaded(); }));
    }
    // Save gives 0 for a farm that has not been saved locally, so Me().Save() has to come first. A
    // failed ASSERT leaves this helper but not the test that called it.
    static void Upload() {
        Me().Save();
        ASSERT_GT(Finish(RemoteData::Current()->Save(true)), 0);
    }
    // A profile of the server's beside the present one.
    Profile Other(ProfileDictionary changed) {
        Me().Save();
        // merge leaves keys alone that are already there, so the values passed in win over those
        // of the last profile. With {"it", "{ broken"} that entry stays broken and the others are
        // copied from the present farm.
        changed.merge(ProfileDictionary(Player::GetLastLoadedProfile()));
        Finish(Remote::StoreOldProfile(changed));
        return List().back();
    }
};

}

TEST_F(RemoteProfiles, IdsAreAskedForOnceAndAgainWhenTheirCheckFails) {
    StartOnline();
    auto ids = Ids();
    EXPECT_GT(ids.second, 1) << "Gaming 1 is the bot's";
    // Ids of 0 or below, and an answer with 0, -1, 1e30 and an array in place of ids, must leave
    // the present ones as they are.
    Remote::SetVostekProfileId(0);
    Remote::SetVostekGamingId(-3);
    AnswerWith(R"({"codes":{"device":0,"gaming":-1,"profile":1e30,"game":[]}})");
    Finish(Remote::Init());
    EXPECT_EQ(TakeModes(), "10");

    // The stored ids pass their check, so CheckIds is done without a request. The single "10"
    // expected further down covers this restart too.
    CloseGame();
    Remote::UpdateIDsOnLoad();
    EXPECT_TRUE(Remote::CheckIds().IsDone());
    EXPECT_EQ(Ids(), ids);

    // Changes the stored id behind Remote's back. Ids still gives the value in memory;
    // UpdateIDsOnLoad then reads 77, finds that the check does not fit and asks the server, which
    // gives the former ids again.
    Preferences::SetInt(Remote::ProfileIdKey, 77);
    EXPECT_EQ(Ids(), ids);
    Remote::UpdateIDsOnLoad();
    ASSERT_TRUE(RunUntil([&] { return Ids() == ids; }));
    EXPECT_EQ(TakeModes(), "10");

    server.Restart();
    for (auto lose : {Remote::DeleteRemote, Remote::DeleteAll}) {
        lose();
        EXPECT_TRUE(Finish(Remote::CheckIds()));
        EXPECT_EQ(TakeModes(), "10");
        EXPECT_EQ(Ids(), ids);
    }
}

TEST_F(RemoteProfiles, AFarmIsLeftForANewProfileAndSwitchedBackTo) {
    StartOnline();
    Give("coins", 123);
    Upload();
    auto first = Ids();

    ASSERT_TRUE(Finish(Remote::CreateNewProfile()));
    auto second = Ids();
    AwaitLoad();
    EXPECT_EQ(Count("coins"), 0);
    EXPECT_EQ(RemoteData::Current()->LastSaveId(), 0);
    EXPECT_EQ(List(false).size(), 2u);
    std::vector<Profile> listed = List();
    ASSERT_EQ(listed.size(), 1u);
    // The last of the full list is the new profile, which has no save to load yet.
    EXPECT_FALSE(Finish(Remote::SwitchToProfile(List(false).back())));

    RestartOnline();
    ASSERT_TRUE(Finish(Remote::CheckIds()));
    EXPECT_EQ(Ids(), second);
    EXPECT_NE(first, second);

    // The second local slot still holds data before the switch and must be gone after it. The load
    // from the disk then has to find the 123 coins and not the 0 of the farm just left.
    EXPECT_TRUE(Preferences::Has(PlayerLoaderLocal::Slots[1]));
    ASSERT_TRUE(Finish(Remote::SwitchToProfile(listed[0])));
    EXPECT_FALSE(Preferences::Has(PlayerLoaderLocal::Slots[1])) << "It would bring the former farm back";
    Await(Me().Load());  // from the disk, as after a crash
    EXPECT_EQ(Count("coins"), 123);
    RestartOnline();
    EXPECT_EQ(Ids(), first);
    EXPECT_EQ(Count("coins"), 123);
}

TEST_F(RemoteProfiles, ASwitchThatDoesNotLoadLeavesTheGameAndItsIds) {
    StartOnline();
    Profile damaged = Other({{"it", "{ broken"}});
    auto ids = Ids();
    // Given after Other has stored its copy, so these 5 coins exist only in the present farm, and
    // finding them again shows that it was brought back.
    Give("coins", 5);
    EXPECT_FALSE(Finish(Remote::SwitchToProfile(damaged)));
    AwaitLoad();
    EXPECT_TRUE(TookOneError("did not load"));
    EXPECT_EQ(Ids(), ids);
    EXPECT_EQ(Count("coins"), 5);
    // His own farm has to be uploaded first; before that, a count of 1 in the other profile would
    // prove nothing.
    ASSERT_TRUE(RunUntil([] { return RemoteData::Current()->LastSaveId() > 0; }));
    EXPECT_EQ(List().back().SaveCount(), 1) << "Nothing was uploaded into the other profile";
}

TEST_F(RemoteProfiles, InWhicheverFrameOfASwitchTheGameEndsTheFarmHasItsOwnIds) {
    StartOnline();
    Give("coins", 5);
    const Profile other = Other({});
    Give("coins", 7);
    Me().Save();
    const auto own = Ids();
    int frames = 0;
    // Round n ends the game n frames after loading began. As long as his own ids come back, the
    // farm must have 12 coins (5 + 7); once the ids change, it must be the other one with 5. The
    // bound of 20 ends the loop if the switch never takes hold.
    for (; frames < 20 && Ids() == own; ++frames) {
        EXPECT_EQ(Count("coins"), 12);
        Remote::SwitchToProfile(other);
        ASSERT_TRUE(RunUntil([] { return Me().IsLoading(); }));
        Frames(frames);
        RestartOnline();
        EXPECT_EQ(Remote::StoredCheck(), Remote::CheckIt());
    }
    // At 3, rounds 0 and 1 were cut off before the change and round 2 after it, so both outcomes
    // have been seen.
    EXPECT_GT(frames, 2);
    EXPECT_EQ(Ids(), std::pair(other.id, other.LastSave()->myGaming));
    EXPECT_EQ(Count("coins"), 5);
}

TEST_F(RemoteProfiles, WhereTheDiskRefusesTheOtherFarmHisOwnStaysWithItsIds) {
    StartOnline();
    const Profile other = Other({});
    Give("coins", 7);
    Me().Save();
    const auto own = Ids();
    // A folder that is not empty takes the name of the new file for slot 0, so that file cannot be
    // written. It is put there before each switch and stays until the restart has been checked.
    const Disk::Path inTheWay = Disk::SaveFolder() / "preferences" / Format("{0}.new", PlayerLoaderLocal::Slots[0]);
    bool hasEnded = false;
    // Lets one frame more pass in each round until the switch ends by itself before the restart.
    // It must then give false, with the 7 coins still in the running game.
    for (int frames = 0; !hasEnded; ++frames) {
        create_directories(inTheWay / "file");
        Task<bool> switching = Remote::SwitchToProfile(other);
        ASSERT_TRUE(RunUntil([] { return Me().IsLoading(); }));
        Frames(frames);
        if ((hasEnded = switching.IsDone())) {
            EXPECT_FALSE(switching.Result());
            EXPECT_EQ(Count("coins"), 7);
        }
        RestartOnline();
        EXPECT_EQ(Ids(), own) << frames;
        EXPECT_EQ(Count("coins"), 7) << frames;
        remove_all(inTheWay);
    }
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("data_0")));
    EXPECT_EQ(List().back().SaveCount(), 1) << "Nothing was uploaded into the other profile";
}

TEST_F(RemoteProfiles, AProfileWithoutIdsIsNoneToGoOnIn) {
    StartOnline();
    Give("coins", 5);
    Upload();
    auto ids = Ids();
    // One answer for each of the two calls below. The profile id is good but the gaming is no
    // number, and half a pair must not be taken over.
    AnswerWith(R"({"profile":9,"gaming":"none"})", 2);
    EXPECT_FALSE(Finish(Remote::CreateNewProfile()));
    EXPECT_FALSE(Finish(Remote::CopyToNewProfile()));
    Profile listed = List().at(0);
    listed.id = 0;
    EXPECT_FALSE(Finish(Remote::SwitchToProfile(listed)));
    EXPECT_EQ(Ids(), ids);
    EXPECT_EQ(Count("coins"), 5);
}

TEST_F(RemoteProfiles, ACopyGoesOnWithTheSameFarmAndADeletedProfileTakesSavesAgain) {
    StartOnline();
    Upload();
    auto first = Ids();
    Give("coins", 9);
    ASSERT_TRUE(Finish(Remote::CopyToNewProfile()));
    EXPECT_NE(Ids(), first);
    EXPECT_EQ(std::pair(Me().ProfileId(), Me().GamingId()), Ids());
    // The first upload got save id 1; the copy is uploaded without a call from here and gets 2.
    ASSERT_TRUE(RunUntil([] { return RemoteData::Current()->LastSaveId() == 2; }));
    EXPECT_EQ(Finish(Remote::Load(Ids().first, 0, "", "", 0)), Player::GetLastLoadedProfile());

    Remote::DeleteProfile(nullptr);
    // The list is a temporary, so the pointer holds just for this statement, while the deletion is
    // still waited for below.
    Remote::DeleteProfile(&List().back());
    ASSERT_TRUE(RunUntil([] { return List().size() == 1; }));
    Upload();
    EXPECT_EQ(List().size(), 2u);
}

TEST_F(RemoteProfiles, AnOldProfileIsStoredOnceAndTooSmallAOneIsNotSwitchedTo) {
    StartOnline();
    auto ids = Ids();
    ProfileDictionary old{{"lvl", "9"}, {"a", "1"}, {"b", "2"}};
    // Storing takes two requests, mode 15 for the ids and mode 4 for the upload. The first answer
    // is good and the second has no save id, so the whole call fails. Later "15 4 15" shows a full
    // store and then a repeat that finds the profile there and uploads nothing.
    AnswerWith(R"({"profile":5,"gaming":6})");
    AnswerWith("{}");
    EXPECT_FALSE(Finish(Remote::StoreOldProfile(old))) << "Its upload failed";
    TakeModes();
    Gaming stored = Finish(Remote::StoreOldProfile(old)).value();
    EXPECT_TRUE(stored.justCreated);
    EXPECT_FALSE(Finish(Remote::StoreOldProfile(old))->justCreated);
    EXPECT_EQ(TakeModes(), "15 4 15");
    EXPECT_EQ(Finish(Remote::Load(stored.profileId, stored.id, "", "", 0)), old);

    EXPECT_TRUE(List().at(0).isOld);
    EXPECT_FALSE(Finish(Remote::SwitchToProfile(List().at(0))));
    Finish(Remote::Init());
    EXPECT_EQ(Ids(), ids);
    EXPECT_EQ(Me().Level(), 1);
}

TEST_F(RemoteProfiles, ASocialIdLeadsFriendsToTheProfile) {
    StartOnline();
    RemoteData& section = *RemoteData::Current();
    section.SocialLoggedIn("net", "me", "app");
    std::vector<TestServer::Request> sent;
    ASSERT_TRUE(RunUntil([&] { return !(sent = server.Take()).empty(); }));
    EXPECT_EQ(sent[0].fields.Get("data", ""), R"({"sid":"me","net":"net","aid":2,"pid":1,"sgid":"app","gid":1})");

    std::string found;
    Callback<JsonArray> note(&section, [&](JsonArray ids) { found = JsonValue(ids).ToJson(); });
    // The outer list has one inner list per friend. "x" is unknown to the server and is left out;
    // "me" comes back with the pid under which it logged in above.
    Finish(
        section.GetIDs(JsonObject::FromJson(R"({"ids":[[{"id":"x","net":"net"}],[{"id":"me","net":"net"}]]})"), note));
    EXPECT_EQ(found, R"([{"id":"me","net":"net","pid":1}])");
}

// Gamings are ordered by id, and the 7 in place of a gaming becomes one with id 0. The last save
// is 8 of gaming 5, though gaming 3 has a save 50: the newer gaming counts first. Beside
// -2147483648, a comparison by subtraction would overflow.
TEST(ProfileRecords, AreSortedNewestFirstWhateverElseTheServerSends) {
    Profile profile(JsonObject::FromJson(R"({ "id": 4, "old": 2, "create": {}, "gamings": {
        "a": { "id": 3, "saves": { "a": { "id": 50 } } }, "b": { "id": 9, "saves": [1] }, "c": 7,
        "d": { "id": 5, "saves": { "a": { "id": -2147483648 }, "b": { "id": 8, "level": 12, "T": "noon" } } } } })"));
    std::vector<int> order;
    for (const Gaming& gaming : profile.gamings) order.push_back(gaming.id);
    EXPECT_THAT(order, testing::ElementsAre(9, 5, 3, 0));
    EXPECT_FALSE(profile.isOld);
    EXPECT_EQ(profile.SaveCount(), 3);
    const Save& last = *profile.LastSave();
    EXPECT_EQ(std::tie(last.id, last.myGaming, last.level, last.DateTime), std::tuple(8, 5, "12", "noon"));
    EXPECT_FALSE(Profile().LastSave());
}
